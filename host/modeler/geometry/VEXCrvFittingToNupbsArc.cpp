/*
 * Fits a single polynomial arc to part of a curve and remembers how far it strays. The arc is
 * returned even if it misses the tolerance, so callers who need the tolerance must compare the
 * deviation themselves.
 */
#include "VEXCrvFittingToNupbsArc.h"

#include "VEXSplines.h"

VEXCrvFittingToNupbsArc::VEXCrvFittingToNupbsArc(VEXGeoFactory* factory, VEXCurve* curve, const VEXCrvLimits& part,
                                                 int mode, double tolerance, int maxDegree)
    : VEXCurveConversion(factory, nullptr, curve, &part), _tolerance(tolerance), _maxDegree(maxDegree) {
  _toSpace = mode == 3;
}

VEXKernelRef VEXCrvFittingToNupbsArc::Convert() const {
  const VEXFitted fit = VEXFitOneArc(VEXFitSourceOf(GetSource(), _low, _high, IsInSpace()), _tolerance, _maxDegree);
  _deviation = fit.deviation;
  return VEXSplineOf(fit);
}

double VEXCrvFittingToNupbsArc::GetDeviation() {
  // Asked for first because the deviation is set in Convert; before that it is still 0.
  GetResult();
  return _deviation;
}

VEXCrvFittingToNupbsArc* VEXPGMCreateCrvFittingToNupbsArc(VEXGeoFactory* factory, VEXCurve* curve,
                                                          const VEXCrvLimits& part, int mode, double tolerance,
                                                          int maxDegree, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXCrvFittingToNupbsArc>(factory, curve, part, mode, tolerance, maxDegree), skill);
}
