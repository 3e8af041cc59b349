#pragma once

#include "VEX3DRep.h"
#include "VEXKy3DPixelImageGP.h"
#include "VEXKyPrimitiveRep.h"

/// An image at a point of the model, by itself. Its primitive says what all this means.
class VEXKy3DPixelImageRep
    : public VEXClass<VEXKy3DPixelImageRep, VEXKyPrimitiveRep<VEX3DRep, VEXKy3DPixelImageGP>, VEX3DRep> {
public:
  VEXKy3DPixelImageRep(const VEXMathPoint& location, const VEXPixelImage* image, int toTheRight, int upwards) {
    Modify(location, image, toTheRight, upwards);
  }
  VEXKy3DPixelImageRep(const VEXMathPoint& location, const VEXPixelImage* image, const VEXMathDirection* way,
                       int length) {
    Modify(location, image, way, length);
  }

  void Modify(const VEXMathPoint& location, const VEXPixelImage*, int toTheRight, int upwards);
  void Modify(const VEXMathPoint& location, const VEXPixelImage*, const VEXMathDirection* way, int length);
  void SetText(const VEXString& catalogue, const VEXString& key, VEXKyTextPosition, int background);
  void SetText(const VEXUnicodeString&, VEXKyTextPosition, int background);
  void ShowArrow(unsigned char show);
  void GetLocation(VEXMathPoint& location) const; // untouched once the rep has ended

private:
  template <class... Placement> void Place(const Placement&...);
};
