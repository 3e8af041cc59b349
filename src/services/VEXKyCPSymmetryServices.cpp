/*
 * Finds the plane about which the control points of features are mirrored, and works out how to
 * walk over one half of a mirrored grid. Each feature's points are read into a grid and tested
 * from first row to last, then from first column to last; one template does both, with the indices
 * swapped by a lambda. The planes of several features must agree within Near.
 */
#include "VEXKyCPSymmetryServices.h"

#include "VEXKyCPServices.h"
#include "VEXMathTransformation.h"

namespace {

constexpr double Near = 0.001;

/// The plane half way between two points; false when they are one.
bool Halve(const VEXMathPoint& from, const VEXMathPoint& to, VEXMathPlane& plane) {
  const VEXMathVector way = to - from;
  if (way.Norm() <= Near)
    return false;
  plane = VEXMathPlane(from + way * 0.5, VEXMathDirection(way));
  return true;
}

VEXMathPoint Mirror(const VEXMathPoint& point, const VEXMathPlane& plane) {
  return point + (plane.Project(point) - point) * 2.0;
}

/// Whether rows are mirrored about the plane between the first and the last; points are read by `at`.
template <class At> bool IsSymmetric(int rows, int columns, At at, VEXMathPlane& plane) {
  if (!Halve(at(0, 0), at(rows - 1, 0), plane))
    return false;
  // Row i is compared with row rows - 1 - i, so with 5 rows only 0 to 2 are visited. Mirroring
  // moves a point by twice its distance from the plane, so the doubled tolerance keeps the middle
  // row within Near of it.
  for (int i = 0; i <= (rows - 1) / 2; ++i) // the middle row is its own image
    for (int j = 0; j < columns; ++j)
      if (Mirror(at(i, j), plane).DistanceTo(at(rows - 1 - i, j)) > (i == rows - 1 - i ? 2 * Near : Near))
        return false;
  return true;
}

} // namespace

HRESULT VEXKyCPSymmetryServices::ComputeSymmetryPlane(const VEXListValVEXISpecObject_var& features,
                                                      VEXMathPlane& plane) {
  bool isFirst = true;
  for (const VEXISpecObject_var& feature : features) {
    VEXMathPlane own;
    if (FAILED(ComputeSymmetryPlane(feature, own)) || (!isFirst && !IsSamePlane(plane, own)))
      return E_FAIL;
    if (isFirst)
      plane = own;
    isFirst = false;
  }
  // The flag is still set only for an empty list, which has no plane.
  return isFirst ? E_FAIL : S_OK;
}

HRESULT VEXKyCPSymmetryServices::ComputeSymmetryPlane(const VEXISpecObject_var& feature, VEXMathPlane& plane) {
  VEXMathGridOfPoints grid;
  if (FAILED(VEXKyCPServices::DecodeSpecGrid(feature, grid, 1, 1)) || grid.IsEmpty())
    return E_FAIL;
  const int rows = grid.GetNbRows(), columns = grid.GetNbColumns();
  HRESULT result = E_FAIL;
  VEXMathPlane found;
  // Two lone points always mirror each other, so a curve needs at least three.
  if (rows > 2 || (rows == 2 && columns > 1))
    if (IsSymmetric(
            rows, columns, [&](int i, int j) { return grid(i, j); }, found))
      plane = found, result = S_OK;
  // A grid that is symmetric both ways ends with this second plane.
  if (columns > 1 && IsSymmetric(
                         columns, rows, [&](int i, int j) { return grid(j, i); }, found)) {
    const VEXMathPoint corner = grid(0, 0);
    // The origin becomes the mean of the four corners: for (0,0), (10,0), (0,4) and (10,4) the
    // offsets add up to (20,8), and a quarter of that gives (5,2).
    const VEXMathVector toOthers =
        (grid(0, columns - 1) - corner) + (grid(rows - 1, 0) - corner) + (grid(rows - 1, columns - 1) - corner);
    plane = VEXMathPlane(corner + toOthers * 0.25, found.GetNormal());
    result = S_OK;
  }
  return result;
}

unsigned char VEXKyCPSymmetryServices::IsSamePlane(const VEXMathPlane& one, const VEXMathPlane& other) {
  return VEXMathVector(one.GetNormal()).IsParallel(VEXMathVector(other.GetNormal())) &&
         one.Project(other.GetOrigin()).DistanceTo(other.GetOrigin()) <= Near;
}

namespace {

// An axis that is not mirrored keeps the start passed in, so the caller must set it first.
// Mirrored with count 5, index 0 starts at 2 and steps down to 0, index 4 starts at 2 and steps up
// to 4.
void Start(bool isMirrored, int count, int index, int& start, int& end, int& step) {
  if (isMirrored)
    start = count % 2 || index <= (count - 1) / 2 ? (count - 1) / 2 : count / 2;
  step = index < start ? -1 : 1;
  end = step < 0 ? 0 : count - 1;
}

} // namespace

void VEXKyCPSymmetryServices::InitializeStartIndices(VEXKyCPSymetryDef symmetry, int rows, int columns, int row,
                                                     int column, int& startRow, int& startColumn, int& endRow,
                                                     int& endColumn, int& rowStep, int& columnStep) {
  Start(symmetry == VEXKyAcrossRows, rows, row, startRow, endRow, rowStep);
  Start(symmetry == VEXKyAcrossColumns, columns, column, startColumn, endColumn, columnStep);
}
