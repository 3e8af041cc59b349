#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"
#include "VEXPointRow.h"

class VEXMathSetOfPointsND;

/// A smooth curve near points, from the first to the last.
class VEXLiss : public VEXGeoOperator {
public:
  VEXLiss(VEXGeoFactory*, const VEXMathSetOfPointsND&, double deviation);
  void SetDegree(int degree) { _how.degree = degree; }
  void SetMaxArcs(int arcs) { _how.mostArcs = arcs; }
  void SetEndTangents(int on);                                        // those that the points were given with
  void SetImposedPoints(int n, const int* indices, const int* codes); // from 1; a code other than 0 holds the point
  int Run() override;
  VEXNurbsCurve* GetCurve() const { return _result; } // null before the run

private:
  VEXGeoFactory* _factory;
  VEXPointRow _row;
  VEXMathVector _tangents[2]; // null vectors: none
  VEXFollowing _how;
  VEXNurbsCurve_var _result;
};

VEXLiss* CreateLiss(VEXGeoFactory*, VEXMathSetOfPointsND*, double& deviation, VEXSkillValue = 0);
