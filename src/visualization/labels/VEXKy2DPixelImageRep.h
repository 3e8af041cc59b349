#pragma once

#include "VEX2DAnnotationTextGP.h"
#include "VEX2DImagePixelGP.h"
#include "VEX2DRep.h"
#include "VEXKyPrimitiveRep.h"

/// An icon in a flat view, from its lower left corner. It shows another image while it is highlighted, then with a
/// label, and another one while it is dimmed. Images are named as files and read at each change.
class VEXKy2DPixelImageRep
    : public VEXClass<VEXKy2DPixelImageRep, VEXKyPrimitiveRep<VEX2DRep, VEX2DImagePixelGP, VEX2DAnnotationTextGP>,
                      VEX2DRep> {
public:
  VEXKy2DPixelImageRep(const float position[2], const VEXString& imageName) : _position(position) {
    SetImageName(imageName, 1);
  }

  void SetImageName(const VEXString&, unsigned char showNow);
  // Names and text are seen from the next change on that needs them.
  void SetHighlightImageName(const VEXString& name) { _highlightImageName = name; }
  void SetLowlightImageName(const VEXString& name) { _lowlightImageName = name; }
  void SetText(const VEXUnicodeString& text) { _text = text; }

  void SetHighlightMode(int on, int second = 0) override;
  void SetLowlightMode(unsigned on) override;

private:
  void ShowImage(const VEXString& name, const VEXUnicodeString& label = "");

  const VEXMathPoint2Df _position;
  VEXString _imageName, _highlightImageName, _lowlightImageName;
  VEXUnicodeString _text;
};
