#pragma once

#include "VEX3DPointsGP.h"

/// The same for flat views: the points are given as x y and lie at z = 0.
class VEX2DPointsGP : public VEXClass<VEX2DPointsGP, VEX3DPointsGP> {
public:
  VEX2DPointsGP(const float* points, int n) : VEXClass(Raise(points, n)) {}

private:
  static std::vector<float> Raise(const float* points, int n) {
    std::vector<float> raised;
    raised.reserve(3 * static_cast<std::size_t>(n > 0 ? n : 0));
    for (int i = 0; i < n; ++i)
      raised.insert(raised.end(), {points[2 * i], points[2 * i + 1], 0});
    return raised;
  }
};
