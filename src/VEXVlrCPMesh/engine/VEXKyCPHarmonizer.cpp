/*
 * Reshapes a copy of a mesh so that its rows and columns lie in planes, or so that its inner
 * points follow the four borders. Init has to come before Run, which reads the mode, copies _grid
 * to _result and lets the method for that mode change the copy. Planes and blends are computed
 * from the untouched _grid, so points that have already been moved do not influence those still to
 * come.
 */
#include "VEXKyCPHarmonizer.h"

#include <optional>
#include <vector>

#include "VEXKyCPLine.h"
#include "VEXKyCPPlanes.h"

namespace {

using Plane = std::optional<VEXMathPlane>;

// An empty result means that no plane could be computed; callers then leave the line alone instead
// of projecting onto an unset plane.
Plane FindPlane(const VEXMathGridOfPoints& grid, int kind, int direction, int row, int column) {
  VEXMathPlane plane;
  const HRESULT result = direction == 1 ? VEXKyComputeRowPlane(grid, kind, row, column, 0, plane)
                                        : VEXKyComputeColumnPlane(grid, kind, row, column, 0, plane);
  return SUCCEEDED(result) ? Plane(plane) : Plane();
}

// The margin is the number of places left alone at each end: of 5 places with margin 1, places 1
// to 3 are projected, and of 2 places none.
void Lay(VEXMathGridOfPoints& grid, const VEXKyCPLine& line, const VEXMathPlane& plane, int margin) {
  for (int place = margin; place < line.GetLength(grid) - margin; ++place) {
    VEXMathPoint& point = grid(line.GetRow(place), line.GetColumn(place));
    point = plane.Project(point);
  }
}

} // namespace

void VEXKyCPHarmonizer::Init(int mesh, const VEXMathGridOfPoints& grid, int row, int column) {
  _mesh = mesh, _row = row, _column = column;
  _grid = grid;
}

HRESULT VEXKyCPHarmonizer::Run() {
  int mode = 0, row = _row, column = _column;
  if (!_parameters || FAILED(_parameters->GetParameter(VEXKyCPHarmonizationModeId, mode)))
    return E_FAIL;
  // Works on local copies, because FlattenAsSeen still needs the members as Init got them to tell
  // a held line from a held point.
  VEXKyGetHandledPoint(*_parameters, row, column);
  _result = _grid;
  switch (mode) {
  case VEXKyCPBlend:
    return Blend(), S_OK;
  case VEXKyCPMeanPlanes:
    return FlattenAll(), S_OK;
  case VEXKyCPThreePointPlanes:
    return FlattenThroughPoint(row, column);
  case VEXKyCPScreenPlanes:
    return FlattenAsSeen(row, column);
  default:
    return mode == VEXKyCPNoHarmonization ? S_OK : E_FAIL;
  }
}

/// The inner points go where a patch between the borders has them. Parameters are counted from the first inner point.
void VEXKyCPHarmonizer::Blend() {
  const int rows = _grid.GetNbRows(), columns = _grid.GetNbColumns();
  const auto between = [](const VEXMathPoint& a, const VEXMathPoint& b, double t) { return a + (b - a) * t; };
  for (int i = 1; i < rows - 1; ++i)
    for (int j = 1; j < columns - 1; ++j) {
      // With 5 rows, i runs from 1 to 3 and u takes the values 0, 0.25 and 0.5. The loops only run
      // with at least 3 rows and 3 columns, so neither divisor can be 0.
      const double u = (i - 1.) / (rows - 1), v = (j - 1.) / (columns - 1);
      const VEXMathPoint alongU = between(_grid(0, j), _grid(rows - 1, j), u),
                         alongV = between(_grid(i, 0), _grid(i, columns - 1), v),
                         corners = between(between(_grid(0, 0), _grid(rows - 1, 0), u),
                                           between(_grid(0, columns - 1), _grid(rows - 1, columns - 1), u), v);
      // Both ruled surfaces, along u and along v, contain the share of the four corners. It is
      // taken off once, or the corners would count twice.
      _result(i, j) = alongU + (alongV - corners);
    }
}

void VEXKyCPHarmonizer::FlattenAll() {
  std::vector<Plane> ofRows, ofColumns;
  for (int i = 0; i < _grid.GetNbRows(); ++i)
    ofRows.push_back(FindPlane(_grid, VEXKyCPMeanPlane, 1, i, 0));
  for (int j = 0; j < _grid.GetNbColumns(); ++j)
    ofColumns.push_back(FindPlane(_grid, VEXKyCPMeanPlane, 2, 0, j));
  for (int i = 0; i < _grid.GetNbRows(); ++i)
    for (int j = 0; j < _grid.GetNbColumns(); ++j) {
      VEXMathLine meeting;
      const Plane &first = ofRows[i], &second = ofColumns[j];
      // A point belongs to a row and a column, so it goes to the line where both planes meet. If
      // there is no such line, the plane of the row is preferred; with only one plane that one is
      // used, and with none the point stays.
      if (first && second && Intersect(*first, *second, meeting))
        _result(i, j) = meeting.Project(_grid(i, j));
      else if (first || second)
        _result(i, j) = (first ? first : second)->Project(_grid(i, j));
    }
}

/// The ends of both lines stay.
HRESULT VEXKyCPHarmonizer::FlattenThroughPoint(int row, int column) {
  if (const Plane plane = FindPlane(_grid, VEXKyCPThreePointPlane, 1, row, column))
    Lay(_result, {1, row}, *plane, 1);
  const Plane plane = FindPlane(_grid, VEXKyCPThreePointPlane, 2, row, column);
  if (!plane)
    return E_FAIL;
  Lay(_result, {2, column}, *plane, 1);
  return S_OK;
}

HRESULT VEXKyCPHarmonizer::FlattenAsSeen(int row, int column) {
  // A negative _column means that a whole row is held, a negative _row a whole column. If both are
  // negative, it counts as a row.
  const bool isRow = _column < 0, isColumn = _row < 0 && !isRow;
  const Plane ofRow = isColumn ? Plane() : FindPlane(_grid, VEXKyCPScreenPlane, 1, row, column);
  const Plane ofColumn = isRow ? Plane() : FindPlane(_grid, VEXKyCPScreenPlane, 2, row, column);
  if (ofRow)
    Lay(_result, {1, row}, *ofRow, 0);
  if (ofColumn)
    Lay(_result, {2, column}, *ofColumn, 0);
  VEXMathLine meeting;
  // Starts from the point in _grid, since both calls of Lay have already moved the one in _result.
  // With a whole line held, one plane is missing and this step is skipped.
  if (ofRow && ofColumn && Intersect(*ofRow, *ofColumn, meeting))
    _result(row, column) = meeting.Project(_grid(row, column));
  return (isRow ? ofRow : ofColumn) ? S_OK : E_FAIL;
}
