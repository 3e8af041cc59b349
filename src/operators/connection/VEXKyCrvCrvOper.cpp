/*
 * Measures distance, angle, curvature deviation, normal and overlap between two curves at given
 * points. Run works from the points and orientations kept by SetOperParams and stores its results
 * for the getters. The overlap comes last because Overlaps takes its search range from the
 * distance just measured. It cuts each curve with a plane through the end of the other and lets
 * IsOnEdge judge the nearest crossing.
 */
#include "VEXKyCrvCrvOper.h"

#include <memory>

#include "VEXIntersection.h"
#include "VEXKyCleanValue.h"
#include "VEXKyTopologyServices.h"
#include "VEXLocalAnalysis.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

VEXKyCrvCrvOper::VEXKyCrvCrvOper(VEXGeoFactory* factory, VEXPointOnCurve* onA, VEXMathPoint* point,
                                 VEXPointOnCurve* onB, short orientationA, short orientationB, VEXVertex* vertexA,
                                 VEXVertex* vertexB, VEXEdge* edgeA, VEXEdge* edgeB) {
  SetOperParams(factory, onA, point, onB, orientationA, orientationB, vertexA, vertexB, edgeA, edgeB);
}

void VEXKyCrvCrvOper::SetOperParams(VEXGeoFactory* factory, VEXPointOnCurve* onA, VEXMathPoint* point,
                                    VEXPointOnCurve* onB, short orientationA, short orientationB, VEXVertex* vertexA,
                                    VEXVertex* vertexB, VEXEdge* edgeA, VEXEdge* edgeB) {
  _factory = factory;
  _point = point;
  _a = {onA, orientationA, vertexA, edgeA};
  _b = {onB, orientationB, vertexB, edgeB};
}

int VEXKyCrvCrvOper::Run() {
  // A missing input leaves the results of an earlier run, or the starting values, untouched.
  if (!_factory || !_a.point || !_point || !_b.point)
    return 0;
  constexpr double least = 0.005; // degrees, percent
  _distance = VEXKyCleanValue(_point->DistanceTo(_a.point->GetMathPoint()), _factory->GetResolution());
  const auto tangent = [](const Side& side) {
    return side.point->GetCurve()->EvalFirstDeriv(side.point->GetParam()) * side.orientation;
  };
  _angle = VEXKyCleanValue(tangent(_b).GetAngleTo(tangent(_a)) * VEXRadianToDegree, least);

  const VEXLocalAnalysis1D ofA(_a.point->GetCurve(), _a.point->GetParam()),
      ofB(_b.point->GetCurve(), _b.point->GetParam());
  // A curve without a regular parameter here gets the X axis instead of a main normal, so the
  // products below remain defined.
  const auto normal = [](const VEXLocalAnalysis1D& of) {
    return of.IsARegularParam() ? VEXMathVector(of.GetMainNormal()) : VEXMathVector(1, 0, 0);
  };
  // Curves that bend to opposite sides get opposite signs, so their curvatures add up in the
  // difference. With 0.1 on each side, a is -0.1 and b is 0.1: 0.2 over a mean of 0.1 gives 200
  // percent. With 0.1 and 0.3 on the same side, 0.2 over 0.2 gives 100.
  const double a = ofA.GetCurvature() * (normal(ofA) * normal(ofB) < 0 ? -1 : 1), b = ofB.GetCurvature();
  // The tiny last term keeps the divisor above zero when both curves are straight, which then
  // gives 0.
  _curvature = VEXKyCleanValue(100 * std::abs(a - b) / ((std::abs(a) + std::abs(b)) / 2 + 10 / VEXMathInfinite), least);
  _normal = normal(ofB.IsARegularParam() ? ofB : ofA);
  _overlap = Overlaps(_b, _a) || Overlaps(_a, _b) ? 1 : -1;
  return 1;
}

namespace {

struct Foot {
  VEXCrvParam param;
  VEXMathPoint point;
};

/// Whether a point of its curve lies on an edge, and not at this vertex.
bool IsOnEdge(const Foot& foot, VEXEdge* edge, VEXCurve* curve, const VEXVertex* except, double resolution) {
  VEXCrvParam start, end;
  if (!edge || !GetLimitsOfEdge(edge, curve, start, end))
    return false;
  // Near a limit the vertex decides, not the parameter, which may fall just outside the range
  // through rounding.
  if (foot.point.DistanceTo(curve->EvalPoint(start)) < resolution)
    return edge->GetStartVertex() != except;
  if (foot.point.DistanceTo(curve->EvalPoint(end)) < resolution)
    return edge->GetEndVertex() != except;
  // The limits may come in descending order, hence the minimum and maximum.
  return foot.param >= std::min(start, end) && foot.param <= std::max(start, end);
}

} // namespace

/// Whether an end lies beside the other edge: square to its own way, nearer than five times the distance of both.
bool VEXKyCrvCrvOper::Overlaps(const Side& end, const Side& other) const {
  bool overlaps = false;
  VEXXHContext::Run([&] {
    const VEXMathPoint from = end.point->GetMathPoint();
    const VEXMathVector way = end.point->GetCurve()->EvalFirstDeriv(end.point->GetParam());
    const VEXTemporary<VEXPlane> across(_factory->CreatePlane({from, VEXMathDirection(way)}));
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    VEXCurve* curve = other.point->GetCurve();
    const std::unique_ptr<VEXIntersection> crossing(VEXCreateIntersection(_factory, configuration, curve, across));
    // A distance of 0.1 admits crossings nearer than 0.5. At a distance of 0 none can qualify, so
    // there is no overlap.
    double nearest = 5 * _distance;
    for (int i = 1; i <= crossing->GetNumberOfPoints(); ++i) {
      Foot foot{{}, crossing->GetMathPoint(i)};
      if (foot.point.DistanceTo(from) >= nearest)
        continue;
      nearest = foot.point.DistanceTo(from);
      crossing->GetParam(i, 1, foot.param);
      // Each nearer crossing overwrites the verdict, even from true to false, so the nearest one
      // decides.
      overlaps = IsOnEdge(foot, other.edge, curve, other.vertex, _factory->GetResolution());
    }
  });
  return overlaps;
}
