#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// A free copy of a NURBS curve, in space or in the parameters of a surface. Whoever makes it deletes it.
class VEXFrFNurbsMultiForm : public VEXHDKVirtual {
public:
  /// Of a NURBS curve, whole or within limits.
  VEXFrFNurbsMultiForm(VEXSoftwareConfiguration*, VEXCurve* nurbs, const VEXCrvLimits* = nullptr,
                       const VEXTolerance& = VEXGetDefaultTolerance());
  /// Of a kernel spline; `like` says in which factory and on which surface new curves are made.
  VEXFrFNurbsMultiForm(const VEXKernelRef& spline, const VEXCurve* like);

  const VEXKnotVector* GetKnotVector() const { return &_knots; }
  void Restrict(double low, double high);
  /// Lets the first or the last arc run on to a parameter beyond its end. 0 done; else the form is as it was.
  int ParametricExtend(int arc, double to);

  /// One part more than there are knots, which rise between the ends; an array and forms for the caller to delete.
  int Explode(const double* knots, int n, VEXFrFNurbsMultiForm**& parts) const;

  VEXCurve* ConvertToNurbsCurve(VEXGeoFactory* = nullptr) const; // a new one; by default in the factory of the source
  void SetGlobalNurbsCurve(VEXCurve*, int option = 1) const;     // written into a curve of the same kind

  void ExtrapolANurbsCurve(VEXNurbsCurve* curve) const { SetGlobalNurbsCurve(curve); } // after an extension

  const VEXKernelRef& GetKernel() const { return _spline; }

private:
  void SetKernel(const VEXKernelRef&);

  VEXKernelRef _spline;
  VEXKnotVector _knots{1};
  VEXCurve_var _like;
};

using VEXMathNurbsMultiForm = VEXFrFNurbsMultiForm;
