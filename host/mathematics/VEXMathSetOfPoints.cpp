#include "VEXMathSetOfPoints.h"

#include "VEXMathMatrix.h"
#include "VEXTolerance.h"

void VEXMathSetOfPoints::GetAffineSpace(VEXMathPoint& origin, VEXMathVector three[3], int& kind) const {
  VEXMathVector sum;
  for (const VEXMathPoint& point : _points)
    sum += point - VEXMathPoint();
  origin = _points.empty() ? VEXMathPoint() : VEXMathPoint() + sum / static_cast<double>(_points.size());
  double xx = 0, xy = 0, xz = 0, yy = 0, yz = 0, zz = 0;
  for (const VEXMathPoint& point : _points) {
    const VEXMathVector d = point - origin;
    xx += d.x * d.x, xy += d.x * d.y, xz += d.x * d.z, yy += d.y * d.y, yz += d.y * d.z, zz += d.z * d.z;
  }
  VEXMathVector leastFirst[3];
  VEXMath3x3Matrix(xx, xy, xz, xy, yy, yz, xz, yz, zz).EigenVectors(leastFirst);
  kind = 0;
  for (int i = 0; i < 3; ++i) {
    three[i] = leastFirst[2 - i];
    double reach = 0;
    for (const VEXMathPoint& point : _points)
      reach = std::max(reach, std::abs((point - origin) * three[i]));
    if (reach > VEXGetDefaultTolerance().GetResolution())
      kind = i + 1;
  }
}
