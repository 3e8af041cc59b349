#pragma once

#include <memory>

#include "VEXFrFNurbsMultiForm.h"

/// Cuts the part of a NURBS curve between two of its parameters out as a curve of its own.
class VEXKyCrvOnCrvOper {
public:
  VEXKyCrvOnCrvOper(VEXCrvParam first, VEXCrvParam second, VEXGeoFactory*, VEXNurbsCurve*); // parameters in any order
  VEXKyCrvOnCrvOper(const VEXKyCrvOnCrvOper&) = delete;
  VEXKyCrvOnCrvOper& operator=(const VEXKyCrvOnCrvOper&) = delete;
  virtual ~VEXKyCrvOnCrvOper() = default;

  void Run();
  VEXCurve* GetCurve() const { return _result; } // the caller's; null before a run

private:
  VEXNurbsCurve* _curve;
  VEXCurve_var _result;
  VEXGeoFactory* _factory;
  std::unique_ptr<VEXMathNurbsMultiForm> _form;
  double _low, _high;
};
