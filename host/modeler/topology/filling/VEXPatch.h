#pragma once

#include <Geom_BSplineSurface.hxx>

#include <array>
#include <functional>
#include <vector>

#include "VEXMathPoint.h"

/// One border of a patch, as functions from 0 to 1.
struct VEXPatchSide {
  std::function<VEXMathPoint(double)> point;
  std::function<VEXMathVector(double)> derivative;
  std::function<VEXMathVector(double)> inwards; // in the tangent plane that the patch is to have; null: any
  std::vector<double> joints = {};              // where it may bend suddenly
  bool isByLength = true;                       // else the patch finds out how much of it is gone where
};

/// How much of the length of a way from 0 to 1 is gone after each hundredth.
std::array<double, 101> VEXMeasureGone(const std::function<VEXMathPoint(double)>& way);

/// A patch inside four borders, each of which begins where the one before ends. Through a point when there is one.
/// Where two of them meet too flat or too sharp it has no normal: that is null, unless it is allowed. Its tangents bend
/// within the width of the contour that it is a part of.
Handle(Geom_BSplineSurface) VEXMakePatch(const VEXPatchSide sides[4], const VEXMathPoint* through, double tolerance,
                                         bool mayLackNormals, double width = 1e300);
