/*
 * Spreads points evenly between four corners, recomputing the whole grid after each change of a
 * corner or degree.
 */
#include "VEXKyPatchGrid.h"

#include <algorithm>

VEXKyPatchGrid::VEXKyPatchGrid(VEXMathPlane& plane, VEXMathPoint& point, int degreeU, int degreeV, int centred)
    : VEXKyPatchGrid(degreeU, degreeV) {
  const VEXMathPoint origin = plane.GetOrigin();
  const VEXMathVector first = plane.GetFirstDirection(), second = plane.GetSecondDirection();
  // Splits the way to the point into its parts along both directions, which need unit length for
  // this. A part off the plane drops out.
  const VEXMathVector u = first * ((point - origin) * first), v = second * ((point - origin) * second);
  // A point at (3, 2) gives a 3 by 2 rectangle from the origin, or centred, a 6 by 4 one from (-3,
  // -2).
  const VEXMathPoint start = centred == 1 ? origin - u - v : origin;
  const double size = centred == 1 ? 2 : 1;
  _corners[0] = start;
  _corners[1] = start + u * size;
  _corners[2] = start + v * size;
  _corners[3] = start + u * size + v * size;
  UpdateGrid();
}

VEXKyPatchGrid::VEXKyPatchGrid(int degreeU, int degreeV) { SetDegrees(degreeU, degreeV); }

void VEXKyPatchGrid::GetCornerPoints(VEXMathPoint& first, VEXMathPoint& alongU, VEXMathPoint& alongV,
                                     VEXMathPoint& opposite) const {
  first = _corners[0];
  alongU = _corners[1];
  alongV = _corners[2];
  opposite = _corners[3];
}

void VEXKyPatchGrid::ModifyGridPoint(VEXMathPoint& point, int index, unsigned char single) {
  // Turns the order round the patch into that of _corners: index 3 is the opposite corner,
  // _corners[3], and index 4 the one along U, _corners[1].
  constexpr int round[] = {0, 2, 3, 1};
  if (index >= 1 && index <= 4)
    for (int i = index; i <= (single ? index : 4); ++i)
      _corners[round[i - 1]] = point;
  UpdateGrid();
}

void VEXKyPatchGrid::SetDegrees(const int& u, const int& v) {
  // UpdateGrid divides by the degrees, so they must not fall below 1.
  _degreeU = std::max(u, 1);
  _degreeV = std::max(v, 1);
  UpdateGrid();
}

void VEXKyPatchGrid::UpdateGrid() {
  _grid = VEXMathGridOfPoints(_degreeU + 1, _degreeV + 1);
  for (int i = 0; i <= _degreeU; ++i) {
    const double s = static_cast<double>(i) / _degreeU;
    const VEXMathPoint low = _corners[0] + (_corners[1] - _corners[0]) * s;
    const VEXMathPoint high = _corners[2] + (_corners[3] - _corners[2]) * s;
    for (int j = 0; j <= _degreeV; ++j)
      _grid(i, j) = low + (high - low) * (static_cast<double>(j) / _degreeV);
  }
}
