/*
 * Holds two pairs of t and value and evaluates the straight line through them. The t is not
 * clamped, so the line runs on beyond both pairs.
 */
#pragma once

#include "VEXGeometry.h"

/// A linear law: value 0 at t 0, value 1 at t 1.
class VEXLaw : public VEXClass<VEXLaw, VEXGeometry> {
public:
  VEXLaw(double t0, double v0, double t1, double v1) : _t0(t0), _v0(v0), _t1(t1), _v1(v1) {}
  void GetValues(double& t0, double& v0, double& t1, double& v1) const { t0 = _t0, v0 = _v0, t1 = _t1, v1 = _v1; }
  void SetValues(double t0, double v0, double t1, double v1) { _t0 = t0, _v0 = v0, _t1 = t1, _v1 = v1, Change(); }
  double GetValue() const { return (_v0 + _v1) / 2; }
  // Equal t would divide by 0, so the first value stands. From (0, 10) to (4, 20), t = 1 gives
  // 12.5.
  double Eval(double t) const { return _t0 == _t1 ? _v0 : _v0 + (t - _t0) / (_t1 - _t0) * (_v1 - _v0); }
  void Scale(double factor) { _v0 *= factor, _v1 *= factor, Change(); }
  void GetBoundingBox(VEXMathBox& box) const override { box = {}; }

protected:
  unsigned GetTypeCode() const override { return 0; }

private:
  double _t0, _v0, _t1, _v1;
};
