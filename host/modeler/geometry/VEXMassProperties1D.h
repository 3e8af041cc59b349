/*
 * Answers questions about length on one curve, in both directions between parameter and length. No
 * result is stored and Run does nothing, so the queries need no run before them and follow later
 * changes of the curve.
 */
#pragma once

#include "VEXCurve.h"
#include "VEXGeoOperator.h"

/// Lengths along a curve, within its present limits.
class VEXMassProperties1D : public VEXGeoOperator {
public:
  VEXMassProperties1D(VEXCurve* curve, VEXSoftwareConfiguration* configuration)
      : VEXGeoOperator(configuration), _curve(curve) {}
  // The same object with the arguments in the other order.
  VEXMassProperties1D(VEXSoftwareConfiguration* configuration, VEXCurve* curve)
      : VEXMassProperties1D(curve, configuration) {}
  int Run() override { return 0; }

  double GetLength() const;
  double GetLengthFromParams(const VEXCrvParam&, const VEXCrvParam&) const;      // signed
  double GetRoughLengthFromParams(const VEXCrvParam&, const VEXCrvParam&) const; // by 20 chords
  VEXCrvParam GetParamFromLength(const VEXCrvParam& from, double length) const;  // signed; VEXError past a limit

private:
  VEXCurve_var _curve;
};

VEXMassProperties1D* VEXDynCreateMassProperties1D(VEXSoftwareConfiguration*, VEXCurve*);
