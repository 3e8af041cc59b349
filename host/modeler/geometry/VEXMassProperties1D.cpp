/*
 * Measures along the curve through a kernel adaptor that is made afresh for each call, and gives
 * lengths a sign by the order of the parameters. The way back, from a length to a parameter, first
 * finds the end it may run to and checks that enough curve is left.
 */
#include "VEXMassProperties1D.h"

#include "VEXCurveLength.h"
#include "VEXKernel.h"

double VEXMassProperties1D::GetLength() const {
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  return GetLengthFromParams(limits.GetLow(), limits.GetHigh());
}

double VEXMassProperties1D::GetLengthFromParams(const VEXCrvParam& from, const VEXCrvParam& to) const {
  const double length = VEXLengthBetween(*VEXAdaptor(_curve), from.GetParam(), to.GetParam());
  return from < to ? length : -length;
}

double VEXMassProperties1D::GetRoughLengthFromParams(const VEXCrvParam& from, const VEXCrvParam& to) const {
  double length = 0;
  VEXMathPoint last = _curve->EvalPoint(from);
  for (int i = 1; i <= 20; ++i) {
    VEXCrvParam param;
    param.SetParam(i / 20.0, from, to);
    const VEXMathPoint next = _curve->EvalPoint(param);
    // Chords cut the corners, so the sum does not exceed the true length.
    length += last.DistanceTo(next);
    last = next;
  }
  return from < to ? length : -length;
}

VEXCrvParam VEXMassProperties1D::GetParamFromLength(const VEXCrvParam& from, double length) const {
  if (length == 0)
    return from;
  VEXCrvLimits limits, whole;
  _curve->GetLimits(limits);
  _curve->GetMaxLimits(whole);
  VEXCrvParam end = length > 0 ? limits.GetHigh() : limits.GetLow();
  const double round = whole.GetHigh().GetParam() - whole.GetLow().GetParam();
  // A whole closed curve has no end to stop at. On a period of 10, starting at 4, a positive
  // length may run to 14 and a negative one to -6.
  if (_curve->IsPeriodic() && limits.GetLow() == whole.GetLow() && limits.GetHigh() == whole.GetHigh())
    end = _curve->CreateParam(from.GetParam() + (length > 0 ? round : -round)); // once round from anywhere
  const double left = GetLengthFromParams(from, end) * (length > 0 ? 1 : -1);   // below 0: it starts beyond that end
  const VEXGeoFactory* home = _curve->GetHome();
  // The resolution forgives a length that passes the end by rounding. NaN fails the comparison and
  // throws as well.
  if (!(std::abs(length) <= left + (home ? home->GetToleranceObject() : VEXGetDefaultTolerance()).GetResolution()))
    throw VEXError("The curve ends before that length");
  return _curve->CreateParam(VEXParamAtLength(*VEXAdaptor(_curve), from.GetParam(), std::abs(length), end.GetParam()));
}

VEXMassProperties1D* VEXDynCreateMassProperties1D(VEXSoftwareConfiguration* configuration, VEXCurve* curve) {
  return new VEXMassProperties1D(curve, configuration);
}
