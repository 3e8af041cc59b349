/*
 * Adds up the ambient, diffuse and shining light that a surface sends to the eye.
 */
#include "VEXLighting.h"

#include <algorithm>
#include <cmath>

double VEXLighting::GetBrightness(const VEXMathVector& normal) const {
  constexpr int smoothness = 30;
  // A normal that leads away is turned round, so both sides are lit alike.
  const VEXMathVector n = normal.z < 0 ? -normal : normal;
  double brightness = ambient;
  for (const Light& light : lights) {
    const VEXMathVector between = VEXMathVector(light.towards + VEXMathVector(0, 0, 1)).Normalize();
    brightness += light.diffuse * std::max(0.0, n * light.towards);
    if (light.specular > 0)
      brightness += light.specular * std::pow(std::max(0.0, n * between), smoothness);
  }
  return brightness;
}
