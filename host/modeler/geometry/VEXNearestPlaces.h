#pragma once

#include <vector>

#include "VEXMathPoint.h"

class VEXSurface;

struct VEXNearestPlace {
  VEXMathPoint point;
  double distance = -1; // -1: the search failed
};

/// The nearest places of a surface to many points, in their order, searched by all cores. A point whose squared
/// distance to the one before it is at most `reuse`, or any when that is 0, is searched from there first, which is
/// faster.
std::vector<VEXNearestPlace> VEXFindNearestPlaces(const VEXSurface*, const std::vector<VEXMathPoint>&, double reuse);
