#pragma once

#include <Geom_BSplineSurface.hxx>

#include <cmath>
#include <functional>
#include <vector>

#include "VEXMathPoint.h"

/// Where two neighbours contradict each other at a corner, the borders win, and the surface soon is tangent again: how
/// much of the contradiction is left at a part of a side from there.
inline double VEXLeftOfCorner(double distance) {
  const double s = distance / 0.1;
  return s < 1 ? std::pow(1 - s * s, 3) : 0;
}

/// One border of a patch, as functions from 0 to 1.
struct VEXPatchSide {
  std::function<VEXMathPoint(double)> point;
  std::function<VEXMathVector(double)> derivative;
  std::function<VEXMathVector(double)> inwards; // in the tangent plane that the patch is to have; null: any
  std::vector<double> joints = {};              // where it may bend suddenly
};

/// A patch inside four borders, each of which begins where the one before ends. Through a point when there is one.
/// Where two of them meet too flat or too sharp it has no normal: that is null, unless it is allowed. Its tangents bend
/// within the width of the contour that it is a part of.
Handle(Geom_BSplineSurface) VEXMakePatch(const VEXPatchSide sides[4], const VEXMathPoint* through, double tolerance,
                                         bool mayLackNormals, double width = 1e300);
