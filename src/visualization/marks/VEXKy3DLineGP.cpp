/*
 * Draws the line or, when there is a bar, only the bar, half of it on each side of the end.
 */
#include "VEXKy3DLineGP.h"

void VEXKy3DLineGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const VEXMathPointf end = _start + frame.LayDown(_way * frame.millimetre);
  VEXMathPointf ends[] = {_start, end};
  if (_halfBar) {
    const VEXMathVectorf half = frame.LayDown(*_halfBar * frame.millimetre);
    ends[0] = end - half;
    ends[1] = end + half;
  }
  render.DrawLines(&ends[0].x, 2);
}
