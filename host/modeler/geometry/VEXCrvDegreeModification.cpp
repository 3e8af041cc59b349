/*
 * Changes the degree of a NURBS curve in place. The spline read at creation is never altered: each
 * run works on a copy and writes that back, so repeated runs do not add up their deviations.
 */
#include "VEXCrvDegreeModification.h"

#include "VEXSplineDegree.h"
#include "VEXSplines.h"

VEXCrvDegreeModification::VEXCrvDegreeModification(VEXCurve* curve, int degree)
    : _curve(curve), _source(std::make_unique<VEXSpline>(VEXReadSpline(curve))), _degree(degree) {}

VEXCrvDegreeModification::~VEXCrvDegreeModification() = default;

int VEXCrvDegreeModification::Run() {
  VEXSpline changed = *_source;
  VEXChangeDegree(changed, _degree, {_start, _end});
  VEXWriteSpline(changed, _curve);
  return 0;
}

VEXCrvDegreeModification* CreateCrvDegreeModification(VEXGeoFactory*, VEXCurve* curve, int degree,
                                                      VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXCrvDegreeModification>(curve, degree), skill);
}
