#pragma once

#include <vector>

#include "VEXMathSetOfPointsND.h"

/// Finds the points of a cloud in the pyramid of an eye over four corners, whichever way these run (mode 0), or on one
/// side of the plane through the eye and two corners. The cloud must outlive it.
class VEXKyCloudPlaneOper {
public:
  /// Points are packed coordinates: the eye, and five corners, the first one again at the end, or two.
  VEXKyCloudPlaneOper(VEXMathSetOfPointsND* points, const double* eye, const double* corners, int mode);
  VEXKyCloudPlaneOper(const VEXKyCloudPlaneOper&) = delete;
  VEXKyCloudPlaneOper& operator=(const VEXKyCloudPlaneOper&) = delete;

  void Run();
  int GetNumberOfInnerPoints() const { return static_cast<int>(_inner.size()); }
  void GetIndicesOfInnerPoints(int* out) const { std::copy(_inner.begin(), _inner.end(), out); } // from 0, rising

private:
  const VEXMathSetOfPointsND* _points;
  const VEXMathPoint _eye;
  std::vector<VEXMathPoint> _corners;
  std::vector<int> _inner;
};
