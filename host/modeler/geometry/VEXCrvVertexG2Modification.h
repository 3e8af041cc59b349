#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"
#include "VEXMathSetOfPoints.h"

struct VEXSpline;

/// Moves the control points of a NURBS curve, in place, but for those that give its ends their order of continuity: -1
/// none, 0 the end, 1 its tangent, 2 its curvature, 3 one more. Each run starts from the curve as it was at creation.
class VEXCrvVertexG2Modification : public VEXGeoOperator {
public:
  VEXCrvVertexG2Modification(VEXSoftwareConfiguration*, VEXCurve*, int start, int end,
                             const VEXMathSetOfVectors& displacements);
  ~VEXCrvVertexG2Modification() override;
  int Run() override;

private:
  VEXCurve_var _curve;
  std::unique_ptr<const VEXSpline> _source;
  int _start, _end;
  VEXMathSetOfVectors _displacements; // of a curve on a surface (du, dv, 0)
};

VEXCrvVertexG2Modification* VEXCreateCrvVertexG2Modification(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*,
                                                             int start, int end,
                                                             const VEXMathSetOfVectors& displacements, VEXSkillValue);
