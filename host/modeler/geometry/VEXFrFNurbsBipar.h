#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// A free copy of a NURBS surface. Whoever makes it deletes it. Control points count from 1.
class VEXFrFNurbsBipar : public VEXHDKVirtual {
public:
  /// Of a NURBS surface, whole or within limits.
  VEXFrFNurbsBipar(VEXSoftwareConfiguration*, VEXNurbsSurface*, const VEXSurLimits* = nullptr,
                   const VEXTolerance& = VEXGetDefaultTolerance());
  /// Of a kernel spline; `like` says in which factory new surfaces are made.
  VEXFrFNurbsBipar(const VEXKernelRef& spline, const VEXSurface* like);

  const VEXKnotVector* GetKnotVectorU() const { return &_u; }
  const VEXKnotVector* GetKnotVectorV() const { return &_v; }
  void GetOneControlPoint(int i, int j, VEXMathPoint&) const;
  void SetOneControlPoint(int i, int j, const VEXMathPoint&);
  void ExchangeUV();
  void InvertV();

  void ActiveSplit(const double u[2], const double v[2]); // keeps the part between
  /// Drops the knots that the surface does not need to stay within the tolerance.
  void OptimiseContinuities(double tolerance, int = 0, int = 0);
  /// One part more than there are knots, which rise between the ends; an array and forms for the caller to delete.
  int Explode(const double* knots, int n, int direction, VEXFrFNurbsBipar**& parts) const; // direction 1: U, 2: V

  VEXNurbsSurface* ConvertToNurbsSurface(VEXGeoFactory* = nullptr,
                                         int option = 1) const;       // by default in the source's factory
  void SetGlobalNurbsSurface(VEXNurbsSurface*, int option = 1) const; // written into the surface

private:
  void SetKernel(const VEXKernelRef&);

  VEXKernelRef _spline;
  VEXKnotVector _u{1}, _v{1};
  VEXSurface_var _like;
};

using VEXMathNurbsBipar = VEXFrFNurbsBipar;
