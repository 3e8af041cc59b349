#pragma once

#include <array>
#include <vector>

#include "VEXMathVector.h"

/// The lights of a view, as they fall on what it shows. Directions lead to the right, up and towards the eye.
struct VEXLighting {
  struct Light {
    VEXMathVector towards; // where it comes from, of length 1
    double diffuse = 0, specular = 0;
  };
  std::vector<Light> lights{{VEXMathVector(-0.45, 0.6, 0.75).Normalize(), 0.56, 0.3},
                            {VEXMathVector(0.7, -0.15, 0.6).Normalize(), 0.24, 0}};
  double ambient = 0.42;
  std::array<double, 3> colour{1, 1, 1}; // of all of it together, the strongest part being 1

  /// How bright a surface is, whichever side it turns to the eye: above 1 it begins to shine.
  double GetBrightness(const VEXMathVector& normal) const;
};
