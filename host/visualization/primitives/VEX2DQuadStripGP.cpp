/*
 * Turns a strip into triangles and packed colours once, when it is made.
 */
#include "VEX2DQuadStripGP.h"

#include <cmath>

VEX2DQuadStripGP::VEX2DQuadStripGP(const float* points, int n, const float* colours) : VEXClass(points, n) {
  for (int i = 0; i < n; ++i) {
    unsigned colour = 0;
    // Clamped first, so no part spills into its neighbour's byte: 1, 0.5, 0 gives FF8000FF.
    for (int part = 0; part < 3; ++part)
      colour = colour << 8 | static_cast<unsigned>(std::lround(std::clamp(colours[3 * i + part], 0.f, 1.f) * 255));
    _colours.push_back(colour << 8 | 255);
    // Four points give 0 1 2 and 1 2 3.
    if (i >= 2)
      _corners.insert(_corners.end(), {i - 2, i - 1, i});
  }
}
