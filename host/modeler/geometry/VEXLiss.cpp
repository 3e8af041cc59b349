/*
 * Fits a spline to a row of points. The constructor copies the points and any end tangents, the
 * setters then mark in the row what the curve has to respect, and Run does the fit and leaves the
 * result held by the factory. Settings therefore count only if they are made before Run.
 */
#include "VEXLiss.h"

#include "VEXPointSets.h"
#include "VEXSplineApproximation.h"
#include "VEXSplines.h"

VEXLiss::VEXLiss(VEXGeoFactory* factory, const VEXMathSetOfPointsND& points, double deviation)
    : _factory(factory), _row(VEXRowOf(points, {0, 1, 2})) {
  // One passing for each point, so that the setters can index them by point.
  _row.passings.resize(static_cast<std::size_t>(_row.CountPoints()));
  _how.tolerance = deviation;
  if (const auto* withTangents = dynamic_cast<const VEXMathSetOfPointsNDTwoTangents*>(&points))
    withTangents->GetTangents(_tangents[0], _tangents[1]);
}

void VEXLiss::SetEndTangents(int on) {
  for (const bool atEnd : {false, true}) {
    if (_row.passings.empty())
      return;
    VEXMathVector tangent = _tangents[atEnd ? 1 : 0];
    std::optional<std::vector<double>>& demand = (atEnd ? _row.passings.back() : _row.passings.front()).tangent;
    // The old demand goes first, so a call with 0 takes the tangents back. A null tangent demands
    // nothing.
    demand.reset();
    if (on && tangent.Norm() > 0) {
      tangent.Normalize();
      demand = {tangent.x, tangent.y, tangent.z};
    }
  }
}

void VEXLiss::SetImposedPoints(int n, const int* indices, const int* codes) {
  // Indices outside the row are passed over, and without codes each listed point is held.
  for (int i = 0; i < n; ++i)
    if (indices[i] >= 1 && indices[i] <= _row.CountPoints())
      _row.passings[static_cast<std::size_t>(indices[i] - 1)].isHeld = !codes || codes[i] != 0;
}

int VEXLiss::Run() {
  const VEXFitted curve = VEXFollowPoints(_row, _how);
  _result = static_cast<VEXNurbsCurve*>(
      _factory->Hold<VEXCurve>(VEXWrap(_factory, Handle(Geom_Curve)(VEXMakeSpline(curve)))));
  return 0;
}

VEXLiss* CreateLiss(VEXGeoFactory* factory, VEXMathSetOfPointsND* points, double& deviation, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXLiss>(factory, *points, deviation), skill);
}
