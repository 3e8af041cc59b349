#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"
#include "VEXPointRow.h"

class VEXMathSetOfPointsND;

/// A cubic through points, with a curvature that does not jump. Three ranks, from 0, tell which coordinates of the
/// points count.
class VEXInterpolPtToNurbsCrv : public VEXGeoOperator {
public:
  VEXInterpolPtToNurbsCrv(VEXGeoFactory*, const VEXMathSetOfPointsND*, int x, int y, int z);
  void SetPoints(const VEXMathSetOfPointsND*, int x, int y, int z);
  int Run() override;
  VEXNurbsCurve* GetCurve() const { return _result; } // a new one from each run; null where points make no curve

private:
  VEXGeoFactory* _factory;
  VEXPointRow _row;
  VEXNurbsCurve_var _result;
};

/// The same in the parameters of a surface, which are the first two of these coordinates.
class VEXInterpolPtToPNurbs : public VEXGeoOperator {
public:
  VEXInterpolPtToPNurbs(VEXGeoFactory*, const VEXMathSetOfPointsND*, int u, int v, int, VEXSurface*);
  void SetPoints(const VEXMathSetOfPointsND*, int u, int v, int, VEXSurface*);
  int Run() override;
  VEXPNurbs* GetCurve() const { return _result; }

private:
  VEXGeoFactory* _factory;
  VEXPointRow _row;
  VEXSurface_var _surface;
  VEXPNurbs_var _result;
};

VEXInterpolPtToNurbsCrv* VEXPGMCreateInterpolPtToNurbsCrv(VEXGeoFactory*, const VEXMathSetOfPointsND*, const int& x,
                                                          const int& y, const int& z, VEXSkillValue = 0);
VEXInterpolPtToPNurbs* VEXPGMCreateInterpolPtToPNurbs(VEXGeoFactory*, const VEXMathSetOfPointsND*, const int& u,
                                                      const int& v, const int&, VEXSurface*, VEXSkillValue = 0);
