/*
 * Turns a pair of ends, each with its curve, point, edge and material, into measured values.
 * CreateChecker hands both ends to the platform's connect checker, and Measure runs it and
 * converts its answers to degrees and cleaned values. AreSingular needs no such pairing: it
 * examines each curve alone at its own point.
 */
#include "VEXKyMeetingEnds.h"

#include <array>

#include "VEXKyCleanValue.h"

VEXKyMeetingEnds::VEXKyMeetingEnds(const VEXKyPairOfVertices& pair) {
  // A point of another kind becomes null here.
  first.point = dynamic_cast<VEXPointOnEdgeCurve*>(pair.GetPoint1());
  second.point = dynamic_cast<VEXPointOnEdgeCurve*>(pair.GetPoint2());
  first.curve = pair.GetEdgeCurve1();
  second.curve = pair.GetEdgeCurve2();
  pair.GetVertexAndEdge1(first.vertex, first.edge);
  pair.GetVertexAndEdge2(second.vertex, second.edge);
  pair.GetOrientationMat1(first.material);
  pair.GetOrientationMat2(second.material);
}

namespace {

/// The ends of the edge on its curve; null without an edge.
std::array<VEXPointOnEdgeCurve*, 2> GetEndPoints(const VEXEdge* edge) {
  if (!edge || !edge->GetStartVertex() || !edge->GetEndVertex())
    return {};
  // The side tells the two points apart when a closed edge has the same vertex at both ends.
  return {edge->GetStartVertex()->GetPointOnEdge(edge, 1), edge->GetEndVertex()->GetPointOnEdge(edge, -1)};
}

bool IsSingular(const VEXKyMeetingEnds::End& end, VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration) {
  const auto ends = GetEndPoints(end.edge);
  VEXCrvLimits limits;
  // Unless both ends are known, the limits keep their default value.
  if (ends[0] && ends[1])
    limits = VEXCrvLimits(ends[0]->GetParam(), ends[1]->GetParam());
  VEXConnectCheckerCrvUtilities check(factory, configuration, end.curve, limits, end.point->GetParam());
  check.SetComputationOption(1);
  // A check that doesn't succeed counts as not singular.
  return check.Run() == 1 && check.IsSingular();
}

} // namespace

std::unique_ptr<VEXConnectCheckerInterfaceOfCurves>
VEXKyMeetingEnds::CreateChecker(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration) const {
  // Without an edge, or with a vertex missing, the checker still gets an array of two entries,
  // both null.
  auto ends = GetEndPoints(first.edge), endsOfSecond = GetEndPoints(second.edge);
  return std::unique_ptr<VEXConnectCheckerInterfaceOfCurves>(
      VEXCreateConnectChecker(factory, configuration, first.curve, ends.data(), first.material, second.curve,
                              endsOfSecond.data(), second.material, first.point, second.point));
}

std::optional<VEXKyMeetingEnds::Found>
VEXKyMeetingEnds::Measure(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, int evaluation) const {
  const auto checker = CreateChecker(factory, configuration);
  checker->SetTypeOfEvaluation(evaluation);
  checker->SetNewSpecs(1);
  checker->Run();
  // An empty result keeps a failed run distinct from ends that meet with all deviations at 0.
  if (!checker->IsRunOK())
    return std::nullopt;
  // The factory may be null here; the default tolerance then supplies the resolution.
  const VEXTolerance& tolerance = factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance();
  // Conversion comes before cleaning, so the least values are compared in degrees.
  const auto degrees = [](double radians, double least) { return VEXKyCleanValue(radians * VEXRadianToDegree, least); };
  double curvature = 0, rectifying = 0;
  checker->GetCurvatureAndAngle(curvature, rectifying);
  // The overlap is read only if bit 8 was requested: an evaluation of 7 gives 0, while 15 asks the
  // checker. Singularity of either curve marks the whole result.
  Found found{.distance = VEXKyCleanValue(checker->GetDistance(), tolerance.GetResolution()),
              .angle = degrees(checker->GetAngle(), VEXKyLeastAngle),
              .curvature = VEXKyCleanValue(curvature, VEXKyLeastCurvature),
              .overlap = evaluation & 8 ? double(checker->GetOverlap()) : 0,
              .rectifying = degrees(rectifying, 0),
              .comb = degrees(checker->GetCurvatureCombAngle(), VEXKyLeastCombAngle),
              .isSingular = checker->IsSingular(0) || checker->IsSingular(1)};
  checker->GetNormal(found.normal);
  return found;
}

bool VEXKyMeetingEnds::AreSingular(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration) const {
  // The second curve is examined only when the first is not singular.
  return IsSingular(first, factory, configuration) || IsSingular(second, factory, configuration);
}
