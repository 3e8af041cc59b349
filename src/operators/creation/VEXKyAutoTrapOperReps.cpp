/*
 * Draws what the runs found, as children of the bag _reps. ShowBox creates the bag anew, whereas
 * ShowTrap needs one that is already there and adds to it, which is why Run tests for it first.
 * Outlines are carried from plane coordinates back into space before they are drawn, and the kept
 * points are marked where there are any.
 */
#include "VEX3DCuboidRep.h"
#include "VEX3DCustomRep.h"
#include "VEX3DMarkerGP.h"
#include "VEX3DPlanRep.h"
#include "VEX3DPolylineGP.h"
#include "VEXKyAutoTrapOper.h"
#include "VEXPalette.h"

// What the runs show of their work.

namespace {

VEXRep* Show(VEXGraphicPrimitive* primitive, unsigned color, const VEX3DBoundingSphere& around) {
  auto* rep = new VEX3DCustomRep;
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(color);
  rep->AddGP(primitive, attributes);
  rep->SetBoundingElement(around);
  return rep;
}

VEXGraphicPrimitive* MarkPoints(const VEXMathSetOfPointsND& points) {
  // Copied because the markers take floats. Keep makes the result with dimension 3, hence three
  // numbers a point.
  const std::vector<float> xyz(points.GetCoord(), points.GetCoord() + 3 * points.GetNumberOfPoints());
  return new VEX3DMarkerGP(xyz.data(), points.GetNumberOfPoints(), VEXSymbolFullCircle, 1);
}

VEXGraphicPrimitive* Draw(const VEXKyTrapOutline& outline, const VEXMathPlane& plane) {
  std::vector<VEXMathPointf> line;
  // The outline must have a corner at least, since the first one is addressed below.
  for (const VEXMathPoint2D& corner : outline.GetClosed())
    line.emplace_back(plane.EvalPoint(corner.x, corner.y));
  return new VEX3DPolylineGP(&line[0].x, static_cast<int>(line.size()), 1);
}

} // namespace

void VEXKyAutoTrapOper::ShowTrap(const VEXMathPlane& plane, const Trap& trap) const {
  const VEXMathPoint2D high = trap.outline.GetHigh();
  // The radius has 10 to spare both ways: a high corner of (20, 30) gives the length of (30, 40),
  // which is 50.
  const VEX3DBoundingSphere around(VEXMathPointf(plane.GetOrigin()),
                                   static_cast<float>(std::hypot(high.x + 10, high.y + 10)));
  _reps->AddChild(Show(Draw(trap.outline, plane), VEXPalette::Teal, around));
  auto* square = new VEX3DPlanRep(VEXMathPointf(plane.GetOrigin()), VEXMathDirectionf(plane.GetFirstDirection()),
                                  VEXMathDirectionf(plane.GetSecondDirection()), 30);
  square->SetColor(VEXPalette::Crimson);
  _reps->AddChild(square);
  if (_result)
    _reps->AddChild(Show(MarkPoints(*_result), VEXPalette::Crimson, around));
  _reps->AddChild(Show(Draw(trap.widened, plane), VEXPalette::Crimson, around));
}

void VEXKyAutoTrapOper::ShowBox(const VEXMathPlane& plane, const VEXMathPointf& low, const VEXMathPointf& high) {
  // A bag that nobody has fetched is still owned here and would leak when replaced.
  if (_reps)
    _reps->Destroy();
  _reps = new VEX3DBagRep;
  // EvalPoint covers two of the coordinates; the third is added along the normal.
  const VEXMathPointf corner(plane.EvalPoint(low.x, low.y) + plane.GetNormal() * low.z);
  const VEXMathVectorf size = high - low;
  // Centred on a corner, so the radius must be the full diagonal to reach the opposite one: 13 for
  // a box of 3 by 4 by 12.
  const VEX3DBoundingSphere around(corner, size.Norm());
  auto* box = new VEX3DCuboidRep(corner, VEXMathVectorf(plane.GetFirstDirection() * size.x),
                                 VEXMathVectorf(plane.GetSecondDirection() * size.y),
                                 VEXMathVectorf(plane.GetNormal() * size.z), 2);
  box->SetBoundingElement(around);
  _reps->AddChild(box);
  if (_result)
    _reps->AddChild(Show(MarkPoints(*_result), VEXPalette::Crimson, around));
}
