/*
 * Converts colours between hue, saturation, lightness and red, green, blue.
 */
#include "VEXColorConversion.h"

#include <algorithm>
#include <cmath>

void ConvertFloatHSLToFloatRGB(float h, float s, float l, float& r, float& g, float& b) {
  const float range = s * std::min(l, 1 - l);
  const auto part = [&](float shift) {
    const float at = std::fmod(shift + h * 12, 12.f);
    // With h 0, s 1 and l 0.5 the shifts 0, 8 and 4 give 1, 0 and 0: pure red.
    return l - range * std::clamp(std::min(at - 3, 9 - at), -1.f, 1.f);
  };
  r = part(0), g = part(8), b = part(4);
}

void ConvertFloatRGBToFloatHSL(float r, float g, float b, float& h, float& s, float& l) {
  const auto [least, most] = std::minmax({r, g, b});
  const float range = most - least;
  l = (most + least) / 2;
  s = range == 0 ? 0 : range / (1 - std::abs(2 * l - 1));
  // Greys have no hue; taking 0 avoids a division by zero.
  if (range == 0)
    h = 0;
  else if (most == r)
    h = (g - b) / range + (g < b ? 6 : 0);
  else
    h = most == g ? (b - r) / range + 2 : (r - g) / range + 4;
  h /= 6;
}
