/*
 * Holds a line and an area around its middle, and draws both itself so that picking can pass over
 * the line.
 */
#include "VEXKy3DExtendedLineRep.h"

#include "VEXRender.h"

void VEXKy3DExtendedLineRep::Modify(const VEXMathPoint& first, const VEXMathPoint& second, float area) {
  _first = first;
  _second = second;
  const VEXMathPoint middle = first + (second - first) / 2;
  if (!_absoluteCentre)
    _absoluteCentre = middle;
  Hold(_hasArea ? new VEXKyHiddenAreaGP(middle, area) : nullptr);
  const VEXMathPointf ends[] = {VEXMathPointf(first), VEXMathPointf(second)};
  Hold(new VEX3DLineGP(&ends[0].x, 2));
  // The model radius is half the line: ends 10 apart give 5.
  VEX3DBoundingSphere around(VEXMathPointf(middle), static_cast<float>(middle.DistanceTo(first)), area);
  around.SetState(2);
  SetBoundingElement(around);
}

void VEXKy3DExtendedLineRep::WorkWithHidenArea(int on) {
  _hasArea = on != 0;
  if (!_hasArea)
    Hold<VEXKyHiddenAreaGP>(nullptr);
}

void VEXKy3DExtendedLineRep::DrawShading(VEXRender& render, int) {
  if (!IsSeenBy(render))
    return;
  // During picking a line that isn't pickable is left out, while the area is still drawn.
  if (_isLinePickable || !render.IsPicking())
    render.DrawPrimitive(Get<VEX3DLineGP>());
  render.DrawPrimitive(Get<VEXKyHiddenAreaGP>());
}
