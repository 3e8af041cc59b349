#pragma once

#include "VEXMathVector.h"

/// How far two curvatures differ: 0 alike, 2 opposite or one of them straight. Two straight ones are alike.
inline double VEXCurvatureDeviation(double k1, double k2) {
  const double both = std::abs(k1) + std::abs(k2);
  return both < 1e-12 ? 0 : 2 * std::abs(k1 - k2) / both;
}

/// The angle between two curvature vectors; 0 when one is null.
inline double VEXCombAngle(const VEXMathVector& a, const VEXMathVector& b) {
  return std::min(a.Norm(), b.Norm()) < 1e-12 ? 0 : a.GetAngleTo(b);
}
