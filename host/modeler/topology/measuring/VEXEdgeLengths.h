#pragma once

#include "VEXCell.h"
#include "VEXKernel.h"
#include "VEXMeasuredCurve.h"

/// Lengths along the edge's own part of its curve, in the sense of that. They are kept until it changes.
inline const VEXMeasuredCurve& VEXLengthsAlong(const VEXEdge* edge) {
  return edge->Derive<VEXMeasuredCurve>([edge] {
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    return VEXGuard([&] {
      return std::make_shared<const VEXMeasuredCurve>(VEXAdaptor(edge->GetCurve(), VEXCrvLimits(start, end)));
    });
  });
}
