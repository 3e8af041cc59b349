#pragma once

#include "VEXFrFNurbsMultiForm.h"
#include "VEXPointRow.h"

class VEXMathSetOfPointsND;

/// One arc near points, from the first to the last. Points in (u, v) give a form for a curve on a surface.
class VEXFitting : public VEXGeoOperator {
public:
  VEXFitting(const VEXMathSetOfPointsND&, double tolerance);
  void SetOption(int) {}                         // there is one way of fitting
  void SetNumberOfPoints(int n) { _number = n; } // of the set, as many as count
  void SetPoints(int /*curve*/, const VEXMathSetOfPointsND&);
  void SetSurface(VEXSurface* surface) { _surface = surface; } // of points in (u, v): their places on it count
  void SetDegree(int degree) { _degree = degree; }
  void SetLastOption() {}
  int Run() override;
  VEXFrFNurbsMultiForm* GetNurbs() const; // for the caller to delete; null before the run

private:
  VEXPointRow _row;
  VEXSurface_var _surface;
  int _number, _degree = 3;
  double _tolerance;
  VEXKernelRef _made;
};

/// Null when the points do not make a curve.
VEXFitting* CreateFitting(const VEXMathSetOfPointsND&, double tolerance, VEXSkillValue = 0);
