#pragma once

#include <memory>

#include "VEXConnectCheckerInterfaceOfCurves.h"
#include "VEXKyPairOfVertices.h"

/// What a pair says of its ends, as the host's checker of curves takes it.
struct VEXKyMeetingEnds {
  struct End {
    VEXPointOnEdgeCurve* point = nullptr; // null when it lies on anything else
    VEXEdgeCurve* curve = nullptr;
    VEXVertex* vertex = nullptr;
    VEXEdge* edge = nullptr;
    short material = 1;
  } first, second;

  explicit VEXKyMeetingEnds(const VEXKyPairOfVertices&);
  bool AreComplete() const { return first.point && first.curve && second.point && second.curve; }
  VEXMathPoint GetPoint() const { return first.curve->EvalPoint(first.point->GetParam()); }
  std::unique_ptr<VEXConnectCheckerInterfaceOfCurves> CreateChecker(VEXGeoFactory*, VEXSoftwareConfiguration*) const;
  /// Whether one of the curves stands still there.
  bool AreSingular(VEXGeoFactory*, VEXSoftwareConfiguration*) const;
};
