/*
 * Draws the shaft in model units and leaves the head to a VEX2DArrowSymbolGP.
 */
#include "VEX2DFixedArrowGP.h"

#include "VEX2DArrowSymbolGP.h"
#include "VEXSymbolType.h"

void VEX2DFixedArrowGP::ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport* viewport) {
  const VEXMathPoint end = VEXMathPoint(_start.x, _start.y, 0) + VEXMathVector(_direction.x, _direction.y, 0) * _length;
  const VEXMathPointf line[] = {{_start.x, _start.y, 0}, VEXMathPointf(end)};
  render.DrawPolyline(&line[0].x, 2);
  // The tip lies on the shaft's end and the head reaches back from it, so it adds no length.
  VEX2DArrowSymbolGP({line[1].x, line[1].y}, _direction, _headLength, _headWidth, VEXSymbolArrowRight)
      .ImmediateDraw(render, viewpoint, viewport);
}
