#pragma once

#include "VEXMathPoint.h"

/// The place of a triangle that is nearest to a point, by the shares of the second and the third corner.
struct VEXTriangleFoot {
  double second, third;
  double square; // of the distance
};

VEXTriangleFoot VEXFindTriangleFoot(const VEXMathPoint&, const VEXMathPoint& a, const VEXMathPoint& b,
                                    const VEXMathPoint& c);
