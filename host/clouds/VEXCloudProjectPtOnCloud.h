#pragma once

#include <optional>
#include <span>

#include "VEXMathPoint.h"

/// Meets a cloud along a line: points within the reach of the line count, and it pierces the plane that the nearest lie
/// in. Of several sheets it meets the first one ahead of a point, else the nearest one behind.
class VEXCloudProjectPtOnCloud {
public:
  /// Of n points, which must outlive it.
  VEXCloudProjectPtOnCloud(const float* xyz, int n, const double* point, const double* direction, double reach)
      : _xyz(xyz, 3 * static_cast<std::size_t>(n)), _from(point), _direction(direction), _reach(reach) {}
  void Run();
  int GetResult(float* xyz) const; // 1 found; else nothing is written

private:
  std::span<const float> _xyz;
  VEXMathPoint _from;
  VEXMathVector _direction;
  double _reach;
  std::optional<VEXMathPoint> _met;
};
