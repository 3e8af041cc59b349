/*
 * Lengthens a NURBS curve at one end by an amount of its parameter. The end is chosen once, at
 * creation, and each run extends a fresh copy of the spline read then. The curve itself is written
 * only after the copy has passed its check.
 */
#include "VEXCrvParametricExtend.h"

#include "VEXSplineExtension.h"
#include "VEXSplines.h"

VEXCrvParametricExtend::VEXCrvParametricExtend(VEXSoftwareConfiguration* configuration, VEXNurbsCurve* curve,
                                               const VEXCrvParam& end, double amount)
    : VEXGeoOperator(configuration), _curve(curve), _source(std::make_unique<VEXSpline>(VEXReadSpline(curve))),
      _amount(amount) {
  const std::vector<double>& knots = _source->knots.at;
  // On knots from 0 to 10, a parameter of 7 picks the high end; exactly 5 picks the low one.
  _atHigh = 2 * end.GetParam() > knots.front() + knots.back();
}

VEXCrvParametricExtend::~VEXCrvParametricExtend() = default;

int VEXCrvParametricExtend::Run() {
  // Also turns away NaN, which a mere comparison with 0 would let through.
  if (!std::isfinite(_amount) || _amount < 0)
    return 1;
  VEXSpline spline = *_source;
  const double low = spline.knots.at.front(), high = spline.knots.at.back();
  // Knots from 0 to 10 and an amount of 2 give 0 to 12 at the high end, or -2 to 10 at the low
  // one.
  VEXExtend(spline, _atHigh ? low : low - _amount, _atHigh ? high + _amount : high);
  if (!VEXIsSound(spline, spline.dimension > 3 ? 4 : 0))
    return 1;
  VEXWriteSpline(spline, _curve);
  return 0;
}

VEXCrvParametricExtend* VEXCreateCrvParametricExtend(VEXSoftwareConfiguration* configuration, VEXNurbsCurve* curve,
                                                     const VEXCrvParam& end, double amount, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXCrvParametricExtend>(configuration, curve, end, amount), skill);
}
VEXCrvParametricExtend* VEXPGMCreateCrvParametricExtend(VEXNurbsCurve* curve, const VEXCrvParam& end, double amount,
                                                        VEXSkillValue skill) {
  return VEXCreateCrvParametricExtend(nullptr, curve, end, amount, skill);
}
