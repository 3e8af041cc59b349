#pragma once

#include <vector>

#include "VEXMathSetOfPointsND.h"

/// Finds the points in a polygon of the plane whose last corner repeats the first. It needs a point that lies outside.
/// Polygon and points must outlive it.
class VEXKyCloudTrapOper {
public:
  VEXKyCloudTrapOper(VEXMathSetOfPointsND* polygon, VEXMathSetOfPointsND* points, VEXMathPoint2D& outside);
  VEXKyCloudTrapOper(const VEXKyCloudTrapOper&) = delete;
  VEXKyCloudTrapOper& operator=(const VEXKyCloudTrapOper&) = delete;

  void Run2();
  void Run() { Run2(); } // there was another way to the same points once
  int GetNumberOfInnerPoints() const { return static_cast<int>(_inner.size()); }
  void GetIndicesOfInnerPoints(int* out) const { std::copy(_inner.begin(), _inner.end(), out); } // from 0, rising

private:
  const VEXMathSetOfPointsND *_polygon, *_points;
  const VEXMathPoint2D _outside;
  std::vector<int> _inner;
};
