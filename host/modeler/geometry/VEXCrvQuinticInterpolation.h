#pragma once

#include <optional>

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

class VEXMathSetOfPointsND;

/// A curve of degree 5 through points, with tangents and curvatures where they are wanted.
class VEXCrvQuinticInterpolation : public VEXGeoOperator {
public:
  struct Point {
    VEXMathPoint point;
    std::optional<double> at;
    std::optional<VEXMathVector> tangent;  // its direction counts
    std::optional<VEXMathVector> toCentre; // of the curvature, as long as the radius
  };
  VEXCrvQuinticInterpolation(VEXSoftwareConfiguration* configuration, std::vector<Point> points)
      : VEXGeoOperator(configuration), _points(std::move(points)) {}
  void SetOption(int) {} // there is one way of interpolating
  int Run() override;
  VEXNurbsCurve* GetCurve(VEXGeoFactory*) const; // a new one; null where the points make no curve

private:
  std::vector<Point> _points;
  VEXKernelRef _made;
};

/// For each point 0 no constraint, 1 its tangent, 2 its curvature, 3 both. Null arrays: by the distances, no
/// constraints.
VEXCrvQuinticInterpolation* VEXCreateCrvQuinticInterpolation(const VEXMathSetOfPointsND*, const double* params,
                                                             const VEXMathSetOfPointsND* tangents,
                                                             const VEXMathSetOfPointsND* curvatures,
                                                             const int* constraints, VEXSkillValue = 0);
VEXCrvQuinticInterpolation* VEXCreateCrvQuinticInterpolation(VEXSoftwareConfiguration*, const VEXMathSetOfPointsND*,
                                                             const double* params, const VEXMathSetOfPointsND* tangents,
                                                             const VEXMathSetOfPointsND* curvatures,
                                                             const int* constraints, VEXSkillValue = 0);
