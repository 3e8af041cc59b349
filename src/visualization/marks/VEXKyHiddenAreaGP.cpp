/*
 * Draws only during a pick: an eight-sided zone of the full radius and, if it stands for a point
 * that is aimed at, a smaller zone and a marker with raised priority.
 */
#include "VEXKyHiddenAreaGP.h"

#include "VEXKyPickZone.h"
#include "VEXSymbolType.h"

void VEXKyHiddenAreaGP::ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport* viewport) {
  if (render.IsPicking())
    VEXKyScreenGP::ImmediateDraw(render, viewpoint, viewport);
}

void VEXKyHiddenAreaGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  DrawDisc(render, frame, _radius);
  if (!_isPoint)
    return;
  constexpr float aimedAt = 1.5f;
  constexpr int aboveLabels = 12;
  VEXGraphicAttributeSet before;
  render.GetAttributes(before);
  // Asks with a small sphere first, so that a pick near the rim doesn't get the raised priority.
  if (!render.IsVisible3D(before, {_centre, 0, aimedAt}, nullptr))
    return;
  VEXGraphicAttributeSet raised = before;
  raised.RaisePriority(aboveLabels);
  if (render.TakeAttributes(raised)) {
    // The raised zone never grows beyond the area itself.
    DrawDisc(render, frame, std::min(aimedAt, _radius));
    render.DrawMarkers(&_centre.x, 1, VEXSymbolPoint); // of points that stand close the nearest
  }
  // What is drawn afterwards must not inherit the raised priority.
  render.TakeAttributes(before);
}

void VEXKyHiddenAreaGP::DrawDisc(VEXRender& render, const VEXKyScreenFrame& frame, float radius) {
  const float side = radius, corner = 0.7f * radius;
  // The centre, then eight corners and the first of them again to close the fan: ten points, as
  // many as VEXKyDrawPickZone takes. With radius 10 a slanting corner is (7, 7), about 9.9 from
  // the centre.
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
