#pragma once

#include <cmath>

#include "VEXGeoFactory.h"

/// 120 by 100, up and down.
inline VEXNurbsSurface* MakeSurface(VEXGeoFactory* factory) {
  VEXMathGridOfPoints poles(7, 6);
  for (int i = 0; i < 7; ++i)
    for (int j = 0; j < 6; ++j)
      poles.SetPoint(i, j, {20.0 * i, 20.0 * j, 16 * std::sin(i * 0.9) * std::cos(j * 0.8)});
  return factory->CreateNurbsSurface(VEXKnotVector(3, 0, 4), VEXKnotVector(3, 0, 3), 0, poles, nullptr);
}
