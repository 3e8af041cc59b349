/*
 * Smooths a curve through or near each set of points and collects the resulting wires in one body.
 * The constructor turns the sets into rows with a passing for each point, the setters note
 * constraints in these or options in _how, and Run fits row by row with the row's own tolerance.
 * Setters must therefore come before Run.
 */
#include "VEXMultiSmoothing.h"

#include "VEXKernelBridge.h"
#include "VEXPointSets.h"
#include "VEXSplineApproximation.h"
#include "VEXSplines.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"

VEXMultiSmoothing::VEXMultiSmoothing(VEXGeoFactory* factory, VEXTopData* data, int n, const VEXMathSetOfPointsND* sets)
    : VEXTopOperator(factory, data) {
  for (int i = 0; i < n; ++i) {
    _rows.push_back(VEXRowOf(sets[i], {0, 1, 2}));
    _rows.back().passings.resize(static_cast<std::size_t>(_rows.back().CountPoints()));
    _tolerances.push_back(factory->GetResolution());
  }
}

VEXPassing& VEXMultiSmoothing::At(int set, int point) {
  // Sets and points count from 1. The setters for single points throw here, while SetTolerance
  // ignores a set that doesn't exist.
  if (set < 1 || set > static_cast<int>(_rows.size()) || point < 1 ||
      point > _rows[static_cast<std::size_t>(set - 1)].CountPoints())
    throw VEXError("There is no such point to smooth through");
  return _rows[static_cast<std::size_t>(set - 1)].passings[static_cast<std::size_t>(point - 1)];
}

void VEXMultiSmoothing::SetTolerance(int set, double tolerance) {
  if (set >= 1 && set <= static_cast<int>(_tolerances.size()))
    _tolerances[static_cast<std::size_t>(set - 1)] = tolerance;
}

void VEXMultiSmoothing::SetTangent(int set, int point, const VEXMathVector* tangent, double) {
  VEXPassing& passing = At(set, point);
  // No vector, or one without length, leaves the tangent free again.
  passing.tangent.reset();
  if (tangent && tangent->Norm() > 0) {
    const VEXMathVector unit = *tangent / tangent->Norm();
    passing.tangent = {unit.x, unit.y, unit.z};
  }
}

void VEXMultiSmoothing::SetCurvature(int set, int point, double radius, const VEXMathVector& direction) {
  const double length = direction.Norm();
  // The vector is as long as the curvature: a radius of 4 gives a length of 0.25, however long the
  // direction is.
  const VEXMathVector bend = radius > 0 && length > 0 ? direction / (length * radius) : VEXMathVector();
  At(set, point).bend = {bend.x, bend.y, bend.z};
}

void VEXMultiSmoothing::SetParameterization(VEXCbgSmoothingParamType type, double) {
  _how.spread = type == 0 ? 0 : type == 2 ? 0.5 : 1;
}

int VEXMultiSmoothing::Run() {
  SetResult(nullptr);
  VEXTemporary<VEXBody> all(GetFactory()->CreateBody());
  for (std::size_t i = 0; i < _rows.size(); ++i) {
    VEXFollowing how = _how;
    how.tolerance = _tolerances[i];
    // With an upper limit of 5, degree 3 is tried first, then 4 and 5 as long as the tolerance
    // isn't held. With a fixed degree the loop below doesn't run.
    how.degree = _upTo ? std::min(3, _how.degree) : _how.degree;
    VEXFitted curve = VEXFollowPoints(_rows[i], how);
    while (curve.deviation > how.tolerance && how.degree < _how.degree) {
      ++how.degree;
      // A higher degree may fit worse, so the closest curve so far is kept. It is used even if it
      // misses the tolerance, and Run still returns 0.
      if (VEXFitted other = VEXFollowPoints(_rows[i], how); other.deviation < curve.deviation)
        curve = std::move(other);
    }
    const VEXCurve_var made = VEXWrap(GetFactory(), Handle(Geom_Curve)(VEXMakeSpline(curve)));
    VEXEdgeOperator edge(GetFactory(), nullptr, made);
    edge.Run();
    const VEXTemporary<VEXBody> wire(edge.GetResult());
    for (int k = 1; k <= wire->GetNumberOfDomains(); ++k)
      all->AddDomain(wire->GetDomain(k));
  }
  SetResult(all.Keep());
  return 0;
}

VEXMultiSmoothing* VEXCbtCreateMultiSmoothing(VEXGeoFactory* factory, VEXTopData* data, int n,
                                              VEXMathSetOfPointsND* sets, int) {
  return new VEXMultiSmoothing(factory, data, n, sets);
}
