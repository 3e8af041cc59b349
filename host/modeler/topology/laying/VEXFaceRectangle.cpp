/*
 * Finds the box of surface parameters that a face's borders span, and whether the face fills it.
 * The constructor takes a hull of each border curve and from them derives the box, a margin and
 * the filled flag. Holds then only compares a curve's hull with that box; a void hull or an
 * unfilled face makes it answer no, which means unsure rather than outside.
 */
#include "VEXFaceRectangle.h"

#include <BndLib_Add2dCurve.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_BSplineCurve.hxx>

#include "VEXFacePosition.h"
#include "VEXKernel.h"

namespace {

/// Round all of a part of a curve; void where neither its ends nor its control points tell.
Bnd_Box2d HullOf(const Handle(Geom2d_Curve) & on, double low, double high) {
  // A spline stays within the hull of its poles, so their box is never too small, but it ignores
  // low and high and may be too large.
  const Geom2dAdaptor_Curve curve(on);
  Bnd_Box2d box;
  if (curve.GetType() == GeomAbs_Line) {
    box.Add(curve.Value(low));
    box.Add(curve.Value(high));
  } else if (curve.GetType() == GeomAbs_BSplineCurve) {
    for (const gp_Pnt2d& pole : curve.BSpline()->Poles())
      box.Add(pole);
  }
  return box;
}

} // namespace

const VEXFaceRectangle& VEXFaceRectangle::Of(const VEXFace* face) {
  return face->Derive<VEXFaceRectangle>(
      [face] { return VEXGuard([face] { return std::make_shared<const VEXFaceRectangle>(face); }); });
}

VEXFaceRectangle::VEXFaceRectangle(const VEXFace* face) {
  if (face->IsInfinite())
    return;
  std::vector<Bnd_Box2d> sides;
  Bnd_Box2d all;
  for (const auto& border : face->GetBorders())
    for (const short side : {1, -1}) { // a seam has two curves
      VEXCrvParam start, end;
      const VEXPCurve* on = static_cast<const VEXEdge*>(border.cell)->GetPCurve(face, side, &start, &end);
      if (!on)
        return;
      const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
      sides.push_back(HullOf(VEXKernelCurve2d(on), low, high));
      // Other curves still widen the rectangle, but their void hull fails IsOnSide, so the face
      // can't count as filled.
      if (sides.back().IsVoid())
        BndLib_Add2dCurve::Add(VEXKernelCurve2d(on), low, high, 0, all);
      else
        all.Add(sides.back());
    }
  if (all.IsVoid())
    return;
  all.Get(_low[0], _low[1], _high[0], _high[1]);
  for (const int i : {0, 1})
    _near[i] = 1e-9 * (_high[i] - _low[i]);
  _isFilled = face->GetNumberOfDomains() == 1 &&
              std::all_of(sides.begin(), sides.end(), [this](const Bnd_Box2d& side) { return IsOnSide(side); }) &&
              VEXPositionOnFace(face, (_low[0] + _high[0]) / 2, (_low[1] + _high[1]) / 2) < 0;
}

// The whole box must be squeezed against one edge of the rectangle. With u from 0 to 10 the margin
// is 1e-8: a box at u = 0 passes, one at u = 5 has to pass in v.
bool VEXFaceRectangle::IsOnSide(const Bnd_Box2d& side) const {
  if (side.IsVoid())
    return false;
  double low[2], high[2];
  side.Get(low[0], low[1], high[0], high[1]);
  for (const int i : {0, 1})
    if (high[i] <= _low[i] + _near[i] || low[i] >= _high[i] - _near[i])
      return true;
  return false;
}

bool VEXFaceRectangle::IsRound(const gp_Pnt2d& at) const {
  return at.X() >= _low[0] - _near[0] && at.X() <= _high[0] + _near[0] && at.Y() >= _low[1] - _near[1] &&
         at.Y() <= _high[1] + _near[1];
}

bool VEXFaceRectangle::Holds(const Handle(Geom2d_Curve) & curve, double low, double high) const {
  if (!_isFilled)
    return false;
  const Bnd_Box2d hull = HullOf(curve, low, high);
  if (hull.IsVoid())
    return false;
  double uLow, vLow, uHigh, vHigh;
  hull.Get(uLow, vLow, uHigh, vHigh);
  return IsRound({uLow, vLow}) && IsRound({uHigh, vHigh});
}
