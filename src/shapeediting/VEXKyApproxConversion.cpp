/*
 * Converts a body or one of its cells to splines, first exactly if the caller wants, else by
 * approximation, and measures the result against limits of degree and segments. Both ways use
 * VEXKySegmentationOper and leave their body in the same result, which Exceeds then examines.
 */
#include "VEXKyApproxConversion.h"

#include "VEXKyElementCells.h"
#include "VEXKySegmentationOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXNurbs.h"
#include "VEXXHContext.h"

bool VEXKyApproxConversion::ConvertExactly() {
  int isExact = 0;
  VEXBody* exact = nullptr;
  VEXXHContext::Run([&] {
    VEXKySegmentationOper conversion(_factory, _body, _cell, isExact, _data);
    conversion.SetIsolateMode(_isolate);
    exact = conversion.GetResult();
  });
  // A reported success counts only if the first cell of the new body really has a carrier.
  isExact = isExact && VEXKyCarrierOf(VEXKyFirstCell(exact));
  // A rational form, as for a circle, is exact but not polynomial: its body is removed and the
  // answer is still true, so true does not promise a result.
  if (isExact && IsANupbsBody(exact, 1))
    _result = exact;
  else if (exact)
    VEXTopologicalOperator(_factory, _data).RemoveBody(exact);
  return isExact != 0;
}

void VEXKyApproxConversion::Approximate(const VEXKyApproxLimits& limits, int continuity, double tolerance,
                                        bool inSpace) {
  VEXXHContext::Run([&] {
    VEXKySegmentationOper conversion(_factory, _body, _cell, continuity, limits.degreeU, limits.degreeV, tolerance,
                                     limits.segmentsU, limits.segmentsV, inSpace, _data);
    conversion.SetIsolateMode(_isolate);
    conversion.Run();
    _result = conversion.GetResult();
  });
}

bool VEXKyApproxConversion::Exceeds(const VEXKyApproxLimits& limits) const {
  const auto exceeds = [](const VEXKnotVector* knots, int degree, int segments) {
    // A degree equal to its limit passes, while 0 switches off only the check on segments.
    return knots && (knots->GetDegree() > degree || (segments > 0 && knots->GetNumberOfArcs() > segments));
  };
  for (VEXCell* cell : VEXKyFacesOrEdges(_result)) {
    VEXGeometry* spline = VEXKyCarrierOf(cell);
    if (const auto* surface = dynamic_cast<VEXSurface*>(spline);
        surface && (exceeds(surface->GetKnotVectorU(), limits.degreeU, limits.segmentsU) ||
                    exceeds(surface->GetKnotVectorV(), limits.degreeV, limits.segmentsV)))
      return true;
    if (const auto* curve = dynamic_cast<VEXCurve*>(spline);
        curve && exceeds(curve->GetKnotVector(), limits.degreeU, limits.segmentsU))
      return true;
  }
  return false;
}
