#pragma once

#include "VEXTopOperator.h"

/// The line of constant parameter as an older release made it, for callers that still rely on that. It has no levels
/// and checks no input.
class VEXKyIsoparamCurveOperR15 : public VEXTopOperator {
public:
  VEXKyIsoparamCurveOperR15(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}

  virtual HRESULT SetSupport(VEXGeometry*) = 0; // a face, or a body whose first face counts
  virtual HRESULT SetBody(VEXBody*) = 0;        // over whose faces the line runs
  virtual HRESULT SetParameters(double u, double v) = 0;
  virtual HRESULT SetPoint(const VEXMathPoint&) = 0; // instead of the parameters, once there is a support
  virtual HRESULT SetDirection(const VEXMathDirection&) = 0;
  virtual HRESULT SetTransverseMode(const unsigned char&) = 0;
};

/// Run answers 1 when there is a line. Whoever calls GetResult owns the body.
VEXKyIsoparamCurveOperR15* VEXCreateKyIsoparamCurveOperR15(VEXGeoFactory*, VEXTopData*);
