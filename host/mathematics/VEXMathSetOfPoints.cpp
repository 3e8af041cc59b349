/*
 * Finds the mean of a point set, its main directions and how many of them it really extends along.
 */
#include "VEXMathSetOfPoints.h"

#include "VEXScatter.h"
#include "VEXTolerance.h"

void VEXMathSetOfPoints::GetAffineSpace(VEXMathPoint& origin, VEXMathVector three[3], int& kind) const {
  VEXMathVector leastFirst[3];
  VEXScatterOf(_points, origin).EigenVectors(leastFirst);
  kind = 0;
  for (int i = 0; i < 3; ++i) {
    // The eigenvectors come with the least spread first, so they are taken from the back.
    three[i] = leastFirst[2 - i];
    double reach = 0;
    for (const VEXMathPoint& point : _points)
      reach = std::max(reach, std::abs((point - origin) * three[i]));
    if (reach > VEXGetDefaultTolerance().GetResolution())
      kind = i + 1;
  }
}
