/*
 * Hands one text with its anchor to the render, provided the render finds the rep visible. The
 * origin goes as a pointer to its first coordinate.
 */
#include "VEX2DAnnotationTextRep.h"

#include "VEXRender.h"

VEX2DAnnotationTextRep::VEX2DAnnotationTextRep(const VEXMathPoint2Df& origin, const VEXUnicodeString& text,
                                               VEXAnchorPoint anchor)
    : _origin(origin), _text(text), _anchor(anchor) {}

void VEX2DAnnotationTextRep::DrawShading(VEXRender& render, int) {
  if (render.IsVisible2D(GetGraphicAttributeSet(), GetBoundingElement(), this))
    render.Draw2DText(&_origin.x, _text, _anchor);
}
