#pragma once

#include <memory>
#include <optional>

#include "VEXFitting.h"
#include "VEXInterpolPtToPNurbs.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXPCurve.h"

/// A curve in the parameters of a surface, made from some of them. Modes: 1 near them as one arc, 2 through them, 3
/// with them as control points of one arc, at most 16. Curves are the caller's; only mode 1 rewrites the one it made
/// before.
class VEXKyCrvOnSurfOper {
public:
  explicit VEXKyCrvOnSurfOper(VEXSurface* surface) : _surface(surface) {}
  VEXKyCrvOnSurfOper(const VEXKyCrvOnSurfOper&) = delete;
  VEXKyCrvOnSurfOper& operator=(const VEXKyCrvOnSurfOper&) = delete;
  virtual ~VEXKyCrvOnSurfOper() = default;

  void SetMode(int mode) { _mode = mode; }
  void SetDegree(int degree) { _degree = degree; }                // of mode 1
  void SetParam(VEXSurParam params[], int count, int knotOption); // one arc has no choice of knots
  void Run(); // uses the parameters up; a single one clears everything
  VEXPCurve* GetPCurve() const { return _result; }

private:
  void CleanOp();
  VEXPCurve* Interpolate();
  VEXPCurve* TakeAsControlPoints() const;
  VEXPCurve* Fit();

  std::optional<VEXMathSetOfPointsNDTwoTangents> _points; // (u, v)
  VEXSurface* _surface;
  int _mode = 2, _degree = 3;
  VEXVar<VEXPCurve> _result;
  VEXVar<VEXPNurbs> _fitted; // of mode 1
  std::unique_ptr<VEXInterpolPtToPNurbs> _interpolation;
  std::unique_ptr<VEXFitting> _fitting;
};
