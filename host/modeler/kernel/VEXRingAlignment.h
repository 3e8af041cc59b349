#pragma once

#include <vector>

#include "VEXMathPoint.h"

/// Where a ring begins, and whether it runs the other way, to lie beside another one all round.
struct VEXRingAlignment {
  double start; // as a part of the ring, from 0 to 1
  bool isTurned;
};

/// Of as many points, evenly spread over each ring, its start only once. It may have to keep its way.
VEXRingAlignment VEXAlignRings(const std::vector<VEXMathPoint>& first, const std::vector<VEXMathPoint>& second,
                               bool mayTurn = true);
