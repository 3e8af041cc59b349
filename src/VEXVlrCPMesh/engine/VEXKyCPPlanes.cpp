/*
 * Computes a plane through the ends of one row or column of a grid. The two public functions turn
 * their row and column into a line and a place on it, and ComputePlane does the rest for both. The
 * vector between the ends spans the plane together with a second one that the kind chooses: to the
 * mean of the inner points, to one point, or along the user's sight.
 */
#include "VEXKyCPPlanes.h"

#include "VEXKyCPLine.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyScreen.h"

namespace {

VEXMathPoint GetMeanOfInner(const VEXMathGridOfPoints& grid, const VEXKyCPLine& line) {
  const int inner = line.GetLength(grid) - 2;
  VEXMathVector sum;
  for (int place = 1; place <= inner; ++place)
    sum += line.At(grid, place) - VEXMathO;
  // A line of two points has no inner ones and gets VEXMathO, without a division by zero.
  return inner > 0 ? VEXMathO + sum / inner : VEXMathO;
}

HRESULT ComputePlane(const VEXMathGridOfPoints& grid, int kind, const VEXKyCPLine& line, int place, bool setOrigin,
                     VEXMathPlane& plane) {
  const int last = line.GetLength(grid) - 1;
  // A mean plane ignores the place. A three-point plane can't take an end, as the vector to it
  // would be null or the same as along.
  const bool usesPlace = kind == VEXKyCPThreePointPlane || kind == VEXKyCPScreenPlane;
  if (kind < VEXKyCPMeanPlane || kind > VEXKyCPScreenPlane || !line.IsIn(grid) ||
      (usesPlace && (place < 0 || place > last)) || (kind == VEXKyCPThreePointPlane && (place == 0 || place == last)))
    return E_FAIL;
  const VEXMathPoint first = line.At(grid, 0);
  const VEXMathVector along = line.At(grid, last) - first;
  const VEXMathVector aside = kind == VEXKyCPMeanPlane         ? GetMeanOfInner(grid, line) - first
                              : kind == VEXKyCPThreePointPlane ? line.At(grid, place) - first
                                                               : VEXKyGetSightInPart();
  // The normal itself isn't used further; Binormal is called for its failure where the two vectors
  // span no plane.
  VEXMathVector normal;
  if (FAILED(Binormal(along, aside, normal)))
    return E_FAIL;
  plane = kind == VEXKyCPScreenPlane ? VEXMathPlane(first, aside, along) : VEXMathPlane(first, along, aside);
  // There is a point before the place, since the ends were refused above. The other kinds start
  // halfway along a middle segment: with last = 4, between points 1 and 2.
  if (setOrigin && kind == VEXKyCPThreePointPlane)
    plane.SetOrigin(line.At(grid, place - 1) + (line.At(grid, place) - line.At(grid, place - 1)) * 0.8);
  else if (setOrigin && last > 0)
    plane.SetOrigin(line.At(grid, (last + 1) / 2 - 1) +
                    (line.At(grid, (last + 1) / 2) - line.At(grid, (last + 1) / 2 - 1)) * 0.5);
  return S_OK;
}

} // namespace

VEXMathDirection VEXKyGetSightInPart() {
  return VEXKyPartPlacement::GetCurrent().ToPart(VEXMathVector(VEXKyScreen().plane.GetNormal()));
}

HRESULT VEXKyComputeRowPlane(const VEXMathGridOfPoints& grid, int kind, int row, int column, unsigned char setOrigin,
                             VEXMathPlane& plane) {
  return ComputePlane(grid, kind, {1, row}, column, setOrigin, plane);
}
HRESULT VEXKyComputeColumnPlane(const VEXMathGridOfPoints& grid, int kind, int row, int column, unsigned char setOrigin,
                                VEXMathPlane& plane) {
  return ComputePlane(grid, kind, {2, column}, row, setOrigin, plane);
}
