#pragma once

#include "VEXFrFNurbsMultiForm.h"

/// Base of what makes a NURBS curve of another curve, of its present limits or a part. A curve on a surface stays on
/// it, or becomes one in space.
class VEXCurveConversion : public VEXGeoOperator {
public:
  int Run() override;                // 0 done; else there is no result
  VEXCurve* GetCurve();              // new, or null
  VEXMathNurbsMultiForm* GetNurbs(); // the same as a form for the caller to delete, or null

protected:
  VEXCurveConversion(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, const VEXCrvLimits* = nullptr);
  virtual VEXKernelRef Convert() const = 0; // a kernel spline, or nothing

  bool IsInSpace() const;
  const VEXCurve* GetSource() const { return _source; }
  VEXCurve* GetResult();

  bool _toSpace = false;
  double _low, _high;

private:
  VEXGeoFactory* _factory;
  VEXCurve_var _source, _result;
  bool _ran = false;
};
