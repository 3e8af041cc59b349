/*
 * Orders the two parameters on construction, then Run restricts a multi-form of the curve to that
 * range and has the factory build the new curve from it.
 */
#include "VEXKyCrvOnCrvOper.h"

VEXKyCrvOnCrvOper::VEXKyCrvOnCrvOper(VEXCrvParam first, VEXCrvParam second, VEXGeoFactory* factory,
                                     VEXNurbsCurve* curve)
    : _curve(curve), _factory(factory), _low(std::min(first, second).GetParam()),
      _high(std::max(first, second).GetParam()) {}

void VEXKyCrvOnCrvOper::Run() {
  if (!_curve || !_factory)
    return;
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  _form = std::make_unique<VEXMathNurbsMultiForm>(configuration, _curve);
  _form->Restrict(_low, _high);
  _result = _factory->CreateNurbsCurve(_form.get());
}
