/*
 * Finds the nearest place of a triangle by asking, from dot products alone, whether a corner, a
 * side or the inside is closest. The corners are tested before the sides and the inside comes
 * last, as what remains.
 */
#pragma once

#include "VEXMathPoint.h"

/// The place of a triangle that is nearest to a point, by the shares of the second and the third corner.
struct VEXTriangleFoot {
  double second, third;
  double square; // of the distance
};

inline VEXTriangleFoot VEXFindTriangleFoot(const VEXMathPoint& p, const VEXMathPoint& a, const VEXMathPoint& b,
                                           const VEXMathPoint& c) {
  const VEXMathVector ab = b - a, ac = c - a, ap = p - a, bp = p - b, cp = p - c;
  const auto at = [&](double second, double third) {
    return VEXTriangleFoot{second, third, (ap - ab * second - ac * third).SquareNorm()};
  };
  const double ab1 = ab * ap, ac1 = ac * ap, ab2 = ab * bp, ac2 = ac * bp, ab3 = ab * cp, ac3 = ac * cp;
  if (ab1 <= 0 && ac1 <= 0)
    return at(0, 0);
  if (ab2 >= 0 && ac2 <= ab2)
    return at(1, 0);
  if (ac3 >= 0 && ab3 <= ac3)
    return at(0, 1);
  // Signed weights of the corners; one that is not positive puts the point on or beyond the side
  // opposite that corner.
  const double ofC = ab1 * ac2 - ab2 * ac1, ofB = ab3 * ac1 - ab1 * ac3, ofA = ab2 * ac3 - ab3 * ac2;
  // With 3 at a and -1 at b the foot lies 3/4 of the way to b. The strict comparison keeps a side
  // without length from dividing by zero.
  if (ofC <= 0 && ab1 >= 0 && ab2 <= 0 && ab1 > ab2)
    return at(ab1 / (ab1 - ab2), 0);
  if (ofB <= 0 && ac1 >= 0 && ac3 <= 0 && ac1 > ac3)
    return at(0, ac1 / (ac1 - ac3));
  if (const double fromB = ac2 - ab2, fromC = ab3 - ac3; ofA <= 0 && fromB >= 0 && fromC >= 0 && fromB + fromC > 0)
    return at(fromC / (fromB + fromC), fromB / (fromB + fromC));
  const double all = ofA + ofB + ofC;
  return all > 0 ? at(ofB / all, ofC / all) : at(0, 0);
}
