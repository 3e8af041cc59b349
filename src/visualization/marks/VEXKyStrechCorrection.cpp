/*
 * The three forms share one calculation on single coordinates, and each overwrites the offset it
 * is given.
 */
#include "VEXKyStrechCorrection.h"

void StrechCorrection(float& x, float& y, float& z, float ratio, const VEXMathDirectionf& first,
                      const VEXMathDirectionf& second, int flag) {
  const VEXMathVectorf offset(x, y, z);
  // The ratio must not be zero, and the directions should be orthogonal unit vectors. With ratio
  // 2, up as first and right as second, (4, 6, 0) becomes (4, 3, 0), or (8, 3, 0) with the flag.
  const float alongFirst = offset * first / ratio, alongSecond = offset * second * (flag ? ratio : 1);
  (first * alongFirst + second * alongSecond).GetCoord(x, y, z);
}

void StrechCorrection(float* offset, float ratio, const VEXMathDirectionf& first, const VEXMathDirectionf& second,
                      int flag) {
  StrechCorrection(offset[0], offset[1], offset[2], ratio, first, second, flag);
}

void StrechCorrection(VEXMathPoint& offset, float ratio, const VEXMathDirectionf& first,
                      const VEXMathDirectionf& second, int flag) {
  VEXMathPointf single(offset);
  StrechCorrection(single.x, single.y, single.z, ratio, first, second, flag);
  offset = single;
}
