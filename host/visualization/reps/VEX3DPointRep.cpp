/*
 * Draws one marker straight through the render, without a primitive, once the render finds it
 * visible.
 */
#include "VEX3DPointRep.h"

#include "VEXRender.h"

VEX3DPointRep::VEX3DPointRep(const VEXMathPointf& point, VEXSymbolType symbol) : _point(point), _symbol(symbol) {
  SetBoundingElement({point, 0, 2});
}

void VEX3DPointRep::DrawShading(VEXRender& render, int) {
  if (render.IsVisible3D(GetGraphicAttributeSet(), GetBoundingElement(), this))
    render.DrawMarkers(&_point.x, 1, _symbol);
}
