/*
 * Measures two borders along a merged curve that exists only during the run, and reports 1 if no
 * sampled gap exceeds the tolerance of the pair.
 */
#include "VEXKyBorderOper.h"

#include "VEXScopeExit.h"
#include "VEXXHContext.h"

int VEXKyBorderOper::Run() {
  _status = 0;
  // Forgotten before the early return, so that readings of an earlier run don't outlive it.
  ForgetReadings();
  if (!_pair || !_pair->UpdateMergedCurve(2))
    return 0;
  const VEXScopeExit tidyUp([this] { _pair->RemoveMergedCurve(); });
  VEXXHContext::Run([this] {
    double tolerance = 0;
    _pair->GetNeighborsTolerance(tolerance);
    _status =
        Measure(*_pair, _pair->GetCurve1(), _pair->GetCurve2(), _configuration,
                {.numberOfPoints = _numberOfPoints, .evaluation = _evaluation, .isExact = true, .needsLimits = true}) &&
        !HasGapAbove(tolerance);
  });
  return _status;
}
