/*
 * Draws an area around the anchor only while the render is picking, so it never shows in a normal
 * draw.
 */
#include "VEXKyHiddenAreaGP.h"

#include "VEXKyPickZone.h"

void VEXKyHiddenAreaGP::ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport* viewport) {
  if (render.IsPicking())
    VEXKyScreenGP::ImmediateDraw(render, viewpoint, viewport);
}

void VEXKyHiddenAreaGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const float side = _radius, corner = 0.7f * _radius;
  // The centre, then the rim, whose first point is repeated to close it. With radius 10 a corner
  // is at (7, 7), about 9.9 from the centre.
  const VEXMathPointf octagon[] = {
      frame.at,
      frame.GetPoint(side, 0),
      frame.GetPoint(corner, corner),
      frame.GetPoint(0, side),
      frame.GetPoint(-corner, corner),
      frame.GetPoint(-side, 0),
      frame.GetPoint(-corner, -corner),
      frame.GetPoint(0, -side),
      frame.GetPoint(corner, -corner),
      frame.GetPoint(side, 0),
  };
  VEXKyDrawPickZone(render, octagon, frame.sight);
}
