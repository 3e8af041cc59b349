/*
 * Draws the path in the model from the reference over the corner to the nearer bar, then bars and
 * label in screen millimetres around the snapped point.
 */
#include "VEXKySnapDirGP.h"

void VEXKySnapDirGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  constexpr float barLength = 7, gap = 3.5f; // millimetres
  VEXMathVector2Df along = frame.GetSeenStretched(_along).Normalize();
  const VEXMathVector2Df back = frame.GetSeenStretched(VEXMathDirectionf(_corner - _snapped)).Normalize();
  // Opposite directions describe the same line, so one of them is chosen by its turn relative to
  // the way back to the corner.
  if ((along ^ back) < 0) // the label keeps its place next to the bars
    along = -along;
  // The bars lie 1.75 to either side of the snapped point and reach 3.5 each way.
  const VEXMathVector2Df halfBar = along * (barLength / 2), halfGap = back * (gap / 2);

  const VEXMathPointf path[] = {_reference, _corner, frame.GetPoint(halfGap)};
  render.DrawPolyline(&path[0].x, std::size(path));
  const VEXMathPointf bars[] = {frame.GetPoint(halfGap + halfBar), frame.GetPoint(halfGap - halfBar),
                                frame.GetPoint(-halfGap - halfBar), frame.GetPoint(halfBar - halfGap)};
  render.DrawLines(&bars[0].x, std::size(bars));
  const VEXMathPointf beside = frame.GetPoint((halfBar + halfGap) * -1.5f);
  render.Draw3DText(&beside.x, _label, back.x > 0 ? VEXMiddleRight : VEXMiddleLeft);
}
