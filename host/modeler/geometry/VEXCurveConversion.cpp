/*
 * Runs the conversion that a derived class supplies in Convert and wraps the kernel spline as a
 * curve. The range is fixed at construction, lower end first; the getters run the conversion once,
 * when a result is first needed.
 */
#include "VEXCurveConversion.h"

#include "VEXSplines.h"

VEXCurveConversion::VEXCurveConversion(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                       const VEXCrvLimits* part)
    : VEXGeoOperator(configuration), _factory(VEXFactoryFor(factory, curve)), _source(curve) {
  VEXCrvLimits limits;
  // A part that is not valid counts as none given.
  if (part && part->GetStatus() == 0)
    limits = *part;
  else
    curve->GetLimits(limits);
  limits.GetExtremities(_low, _high);
  if (_low > _high)
    std::swap(_low, _high);
}

bool VEXCurveConversion::IsInSpace() const { return _toSpace || !VEXIsOnSurface(_source); }

int VEXCurveConversion::Run() {
  // Set before Convert, so that after a failure or an exception the getters give null and do not
  // try again.
  _ran = true;
  _result = nullptr;
  const VEXKernelRef spline = Convert();
  if (spline.Get())
    _result = VEXWrapSpline(_factory, spline, _source);
  return _result ? 0 : 1;
}

VEXCurve* VEXCurveConversion::GetResult() {
  if (!_ran)
    Run();
  return _result;
}

VEXCurve* VEXCurveConversion::GetCurve() { return GetResult() ? _factory->Hold<VEXCurve>(_result) : nullptr; }

VEXMathNurbsMultiForm* VEXCurveConversion::GetNurbs() {
  return GetResult() ? new VEXMathNurbsMultiForm(GetConfiguration(), _result) : nullptr;
}
