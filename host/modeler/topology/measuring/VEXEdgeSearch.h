#pragma once

#include "VEXCell.h"
#include "VEXSearch.h"

/// The edge's own part of its curve.
inline VEXCurvePart VEXPartOf(const VEXEdge* edge) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  return VEXPartOf(edge->GetCurve(), VEXCrvLimits(start, end));
}

/// On the edge's own part of its curve, which may be endless or go round several times.
inline const VEXNearestOnCurve& VEXSearch(const VEXEdge* edge) {
  return edge->Derive<VEXNearestOnCurve>([edge] {
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    return VEXGuard([&] {
      return std::make_shared<const VEXNearestOnCurve>(VEXAdaptor(edge->GetCurve(), VEXCrvLimits(start, end)));
    });
  });
}
