/*
 * Makes a lengthened copy of a NURBS curve. Run takes the kernel spline, extends it at the chosen
 * end or at both, and has the factory hold the wrapped result.
 */
#include "VEXFrFExtrapolNurbsCrv.h"

#include "VEXKernel.h"
#include "VEXLengthExtension.h"

VEXFrFExtrapolNurbsCrv::VEXFrFExtrapolNurbsCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                               VEXNurbsCurve* curve, VEXCurveSide side, double length)
    : VEXGeoOperator(configuration), _factory(factory ? factory : curve->GetHome()), _curve(curve), _side(side),
      _length(length) {}

int VEXFrFExtrapolNurbsCrv::Run() {
  // Cleared first, so a run that throws does not leave the former curve as its result.
  _result = nullptr;
  const double tolerance = _factory->GetResolution();
  auto spline = Handle(Geom_BSplineCurve)::DownCast(VEXKernelCurve(_curve));
  for (const bool atHigh : {false, true})
    if (_both || atHigh == (_side == 2))
      spline = VEXLengthen(spline, atHigh, _length, tolerance);
  _result = static_cast<VEXNurbsCurve*>(_factory->Hold<VEXCurve>(VEXWrap(_factory, Handle(Geom_Curve)(spline))));
  return 0;
}

// The end parameter is not used: the side alone decides which end grows.
VEXFrFExtrapolNurbsCrv* VEXCreateFrFExtrapolNurbsCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                     VEXNurbsCurve* curve, const VEXCrvParam&, VEXCurveSide side,
                                                     double length) {
  return new VEXFrFExtrapolNurbsCrv(factory, configuration, curve, side, length);
}
VEXFrFExtrapolNurbsCrv* VEXCreateFrFExtrapolNurbsCrv(VEXGeoFactory* factory, VEXNurbsCurve* curve,
                                                     const VEXCrvParam& end, VEXCurveSide side, double length) {
  return VEXCreateFrFExtrapolNurbsCrv(factory, nullptr, curve, end, side, length);
}
