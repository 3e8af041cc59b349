/*
 * Builds a label for a flat view and, on demand, an arrow back to its point. Modify keeps what it
 * is given except the text and the box, so that SetText can call it again with another text.
 */
#include "VEXKy2DAnnotationTextRep.h"
#include "VEXPalette.h"

void VEXKy2DAnnotationTextRep::Modify(const VEXMathPoint2D& point, const VEXUnicodeString& text, VEXAnchorPoint anchor,
                                      const VEXMathDirection2D* direction, int shift, int background,
                                      unsigned char withArrow, unsigned char boxed) {
  _point = point, _anchor = anchor;
  _shift = shift, _background = background, _withArrow = withArrow;
  if (direction)
    _direction = *direction;
  // The point (10, 10), the direction (1, 0) and a shift of 20 put the text at (30, 10).
  const VEXMathPoint2Df at(direction ? point + _direction * shift : point);

  constexpr float size = 15;
  VEXGraphicAttributeSet grey;
  grey.SetColorRGBA(200, 200, 200, 255);
  grey.SetColor(VEXPalette::ByParts);
  VEXGraphicAttributeSet border = grey;
  border.SetThickness(2);
  Hold(boxed ? new VEX2DAnnotationTextGP(at, text, anchor, size, 1, &grey, &border)
             : new VEX2DAnnotationTextGP(at, text, anchor, size, background));
  constexpr float headLength = 2, headWidth = 0.4f;
  Hold(withArrow ? new VEX2DFixedArrowGP(at, -_direction, static_cast<float>(shift), headLength, headWidth, 1)
                 : nullptr);
  SetBoundingElement(VEX2DBoundingSphere(VEXMathPoint2Df(point), std::abs(static_cast<float>(shift)), 100));
}

void VEXKy2DAnnotationTextRep::SetText(const VEXUnicodeString& text) {
  // Without a direction Modify would leave the text unshifted at its point, so the kept one is
  // passed on.
  const VEXMathDirection2D direction = _direction;
  Modify(_point, text, _anchor, &direction, _shift, _background, _withArrow, 0);
}
