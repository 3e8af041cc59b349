#pragma once

#include <memory>
#include <optional>

#include "VEXConnectCheckerInterfaceOfCurves.h"
#include "VEXKyPairOfVertices.h"

/// Two ends that meet, such as those of a pair, as the host's checker of curves takes them.
struct VEXKyMeetingEnds {
  struct End {
    VEXPointOnEdgeCurve* point = nullptr; // null when it lies on anything else
    VEXEdgeCurve* curve = nullptr;
    VEXVertex* vertex = nullptr;
    VEXEdge* edge = nullptr;
    short material = 1;
  } first, second;

  VEXKyMeetingEnds() = default;
  explicit VEXKyMeetingEnds(const VEXKyPairOfVertices&);
  bool AreComplete() const { return first.point && first.curve && second.point && second.curve; }
  VEXMathPoint GetPoint() const { return first.curve->EvalPoint(first.point->GetParam()); }
  std::unique_ptr<VEXConnectCheckerInterfaceOfCurves> CreateChecker(VEXGeoFactory*, VEXSoftwareConfiguration*) const;

  struct Found { // angles in degrees
    double distance = 0, angle = 0, curvature = 0, overlap = 0, rectifying = 0, comb = 0;
    VEXMathVector normal;
    bool isSingular = false;
  };
  /// Without what only comes from rounding. The evaluation asks for the overlap by 8. Null when it can't be done.
  std::optional<Found> Measure(VEXGeoFactory*, VEXSoftwareConfiguration*, int evaluation) const;
  /// Whether one of the curves stands still there.
  bool AreSingular(VEXGeoFactory*, VEXSoftwareConfiguration*) const;
};
