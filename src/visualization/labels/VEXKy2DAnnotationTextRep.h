#pragma once

#include "VEX2DAnnotationTextGP.h"
#include "VEX2DFixedArrowGP.h"
#include "VEX2DRep.h"
#include "VEXKyPrimitiveRep.h"

/// A label in a flat view, pushed away from its point by units of the view, with an arrow back to the point and a grey
/// box on demand.
class VEXKy2DAnnotationTextRep
    : public VEXClass<VEXKy2DAnnotationTextRep, VEXKyPrimitiveRep<VEX2DRep, VEX2DAnnotationTextGP, VEX2DFixedArrowGP>,
                      VEX2DRep> {
public:
  VEXKy2DAnnotationTextRep(const VEXMathPoint2D& point, const VEXUnicodeString& text, VEXAnchorPoint anchor,
                           const VEXMathDirection2D* direction, int shift, int background, unsigned char withArrow,
                           unsigned char boxed) {
    Modify(point, text, anchor, direction, shift, background, withArrow, boxed);
  }
  /// Without a direction the text stays at its point, and the last direction is kept for SetText.
  void Modify(const VEXMathPoint2D& point, const VEXUnicodeString& text, VEXAnchorPoint,
              const VEXMathDirection2D* direction, int shift, int background, unsigned char withArrow,
              unsigned char boxed);
  void SetText(const VEXUnicodeString&); // takes the box away

private:
  VEXMathPoint2D _point;
  VEXAnchorPoint _anchor = VEXBottomLeft;
  VEXMathDirection2D _direction;
  int _shift = 0, _background = 0;
  unsigned char _withArrow = 0;
};
