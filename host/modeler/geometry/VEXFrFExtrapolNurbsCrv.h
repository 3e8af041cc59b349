#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// An end of a curve: 1 low, 2 high.
using VEXCurveSide = int;

/// A new curve that is longer than a NURBS curve by a length at one end, or at both; it goes on as the end bends, and
/// the old part keeps its parameters.
class VEXFrFExtrapolNurbsCrv : public VEXGeoOperator {
public:
  VEXFrFExtrapolNurbsCrv(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXNurbsCurve*, VEXCurveSide, double length);
  void Init() {} // nothing is kept from an earlier run
  void SetOneSide() { _both = false; }
  void SetBothSides() { _both = true; }
  void SetLength(double length) { _length = length; }
  int Run() override;
  VEXNurbsCurve* GetCurve() const { return _result; } // null before the run

private:
  VEXGeoFactory* _factory;
  VEXNurbsCurve_var _curve, _result;
  VEXCurveSide _side;
  bool _both = false;
  double _length;
};

VEXFrFExtrapolNurbsCrv* VEXCreateFrFExtrapolNurbsCrv(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXNurbsCurve*,
                                                     const VEXCrvParam& end, VEXCurveSide, double length);
VEXFrFExtrapolNurbsCrv* VEXCreateFrFExtrapolNurbsCrv(VEXGeoFactory*, VEXNurbsCurve*, const VEXCrvParam& end,
                                                     VEXCurveSide, double length);
