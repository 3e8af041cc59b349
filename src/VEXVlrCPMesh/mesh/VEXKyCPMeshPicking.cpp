// Points, rows and columns of a mesh under the mouse, and where the handle leads them.

#include <climits>
#include <cstdlib>

#include "VEXGeoFactory.h"
#include "VEXKyCPMesh.h"
#include "VEXKyCPResolution.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyManipulationFunctions.h"

namespace {

// A reference index names a segment and also which of its ends was picked: near is that end, far
// the other.
struct Ends {
  int near, far;
};
/// The points of the segment for which a reference index stands.
Ends EndsOf(int reference) {
  // Reference 2 gives near 2 and far 3, and -3 gives near 3 and far 2: the same segment, held at
  // its other end. The lowest segment is 0 or -1, so zero needs no sign of its own.
  return reference >= 0 ? Ends{reference, reference + 1} : Ends{-reference, -reference - 1};
}

// A null vector is returned as it is, for dividing by its norm would be a division by zero.
VEXMathVector UnitOrNull(const VEXMathVector& v) { return v.SquareNorm() > 0 ? v / v.Norm() : v; }

} // namespace

HRESULT VEXKyCPMesh::GetManipulatedLineKind(int& kind) const {
  kind = _lineKind;
  return S_OK;
}

HRESULT VEXKyCPMesh::GetReferenceIndices(int& row, int& column) const {
  row = _segmentRow, column = _segmentColumn;
  return S_OK;
}

HRESULT VEXKyCPMesh::ComputeClosestPoint(const VEXMathPlane& plane, const VEXMathPoint& mouse,
                                         const VEXMathGridOfPoints& grid, VEXMathPoint& point, int& row, int& column,
                                         double& squareDistance, VEXKyManipulationFilter filter, int& referenceRow,
                                         int& referenceColumn) {
  return GetClosestPoint(plane, mouse, grid, point, row, column, squareDistance, filter, &referenceRow,
                         &referenceColumn, _withSnapRep);
}

void VEXKyCPMesh::HighlightPicked(int row, int column, unsigned char on) const {
  // A negative column means a whole row, and a negative row a whole column. A point has neither,
  // so no line lights up for it.
  if (column < 0 && _lines[0])
    _lines[0]->HighlightLine(row, on);
  if (row < 0 && _lines[1])
    _lines[1]->HighlightLine(column, on);
}

HRESULT VEXKyCPMesh::ComputePTPosition(const VEXMathPlane& plane, const VEXMathPoint& mouse, VEXMathPoint& point,
                                       int& row, int& column) {
  // The old line must be darkened first: the search below overwrites row and column, and after it
  // nobody would know which line to switch off.
  HighlightPicked(row, column, 0);
  const int before[] = {row, column, _segmentRow, _segmentColumn};
  double squareDistance = 0;
  const HRESULT found = ComputeClosestPoint(plane, mouse, _grid, point, row, column, squareDistance, _filter,
                                            _segmentRow, _segmentColumn);
  // INT_MAX stands for a direction without a reference, and 0 is handed on in its place.
  int referenceRow = _segmentRow == INT_MAX ? 0 : _segmentRow;
  int referenceColumn = _segmentColumn == INT_MAX ? 0 : _segmentColumn;
  SetReferenceIndices(referenceRow, referenceColumn);
  unsigned context = 0;
  GetCurrentContext(context);
  if (IsEnabled())
    HighlightPicked(row, column, 1);
  // The pick is the same only if row, column and both references agree, so moving to the other end
  // of one segment counts as a change. With a missing reference or a context other than 0 the
  // method goes on even if nothing changed.
  const bool isSame =
      row == before[0] && column == before[1] && _segmentRow == before[2] && _segmentColumn == before[3];
  if (isSame && _segmentRow != INT_MAX && _segmentColumn != INT_MAX && context == 0)
    return E_FAIL; // the handle stays where it is
  // Row 2 with column -1 is a Row. This has to be set before PublishPicked, which reads the kind
  // and not the indices to choose what it publishes.
  _lineKind = column < 0 ? Row : row < 0 ? Column : Point;
  if (!IsEnabled())
    PublishPicked(point, row, column);
  return found;
}

/// For agents that select on a disabled mesh.
void VEXKyCPMesh::PublishPicked(const VEXMathPoint& point, int row, int column) {
  SetManipulatorSelType(_lineKind == Point ? VEXKySelManipulatorPoint : VEXKySelManipulatorLine);
  if (_lineKind == Point) {
    SetSelPosition(point);
    return;
  }
  VEXMathPoint near, far;
  if (SUCCEEDED(GetSegment(_grid, row, column, near, far))) {
    // The ends are published by rising index, whichever was picked: for reference -3 near is point
    // 3 and far is point 2, so they are swapped.
    const int reference = _lineKind == Row ? _segmentColumn : _segmentRow;
    reference >= 0 ? SetSelPosition(near, far) : SetSelPosition(far, near);
  }
  const bool isRow = _lineKind == Row;
  const int count = isRow ? _grid.GetNbColumns() : _grid.GetNbRows();
  // The memory from malloc holds no objects yet, so each point is constructed in its place instead
  // of being assigned.
  auto* points = static_cast<VEXMathPoint*>(std::malloc(sizeof(VEXMathPoint) * count));
  for (int i = 0; i < count; ++i)
    new (points + i) VEXMathPoint(isRow ? _grid(row, i) : _grid(i, column));
  SetSelPosition(points, count);
}

HRESULT VEXKyCPMesh::GetSegment(const VEXMathGridOfPoints& grid, int row, int column, VEXMathPoint& near,
                                VEXMathPoint& far, bool slides) const {
  // Along a row it is the column that varies, so the column reference names its segment, and the
  // row reference that of a column.
  int reference = column < 0 ? _segmentColumn : _segmentRow;
  // Sliding keeps the segment inside a grid with fewer points. With 4 points the references run
  // from -3 to 2: 5 becomes 2, the segment from 2 to 3, and -6 becomes -3, the same one from its
  // other end. A line of one point has no segment and isn't clamped.
  if (const int last = (column < 0 ? grid.GetNbColumns() : grid.GetNbRows()) - 1; slides && last > 0)
    reference = std::clamp(reference, -last, last - 1);
  const Ends ends = EndsOf(reference);
  const auto read = [&](int at, VEXMathPoint& point) {
    const int i = row < 0 ? at : row, j = column < 0 ? at : column;
    // One of the two indices must be given, and both ends must lie in the grid. When only the far
    // end is outside, near has already been written although the answer is E_FAIL.
    if ((row < 0 && column < 0) || i < 0 || j < 0 || i >= grid.GetNbRows() || j >= grid.GetNbColumns())
      return false;
    point = grid(i, j);
    return true;
  };
  return read(ends.near, near) && read(ends.far, far) ? S_OK : E_FAIL;
}

/// On a segment a third of the way from where it was picked.
HRESULT VEXKyCPMesh::ComputePTPosition(const VEXMathGridOfPoints& grid, int row, int column, VEXMathPoint& point) {
  VEXMathPoint near, far;
  if ((row >= 0 && column >= 0) || FAILED(GetSegment(grid, row, column, near, far)))
    return VEXKySetOfPTs::ComputePTPosition(grid, row, column, point);
  // With ends at 0 and 9 the handle stands at 3, or at 6 when the segment was picked from the
  // other end.
  point = near + (far - near) / 3;
  return S_OK;
}

// The directions in which a picked segment can be moved

HRESULT VEXKyCPMesh::ComputeManipulationDirections(int row, int column, VEXKyPTSupportType support,
                                                   VEXMathVector*& directions, short& count) {
  if (row >= 0 && column >= 0)
    return VEXKySetOfPTs::ComputeManipulationDirections(row, column, support, directions, count);
  // There is room for the four directions at most. The caller gets the array only if something was
  // found; otherwise, as for a support that isn't handled here, it is freed and the pointer set to
  // null.
  auto found = std::make_unique<VEXMathVector[]>(4);
  count = 0;
  if (support == VEXKyMeshLines)
    ComputeSegmentDirections(row, column, found.get(), count);
  else if (support == VEXKyElementNormal || support == VEXKyElementTangent)
    ComputeElementDirectionsOfSegment(row, column, support, found.get(), count);
  directions = count > 0 ? found.release() : nullptr;
  return directions ? S_OK : E_FAIL;
}

/// Along the segment and back, and towards the lines on either side; of a row the other way about. What is missing at a
/// border is the way back of its partner.
void VEXKyCPMesh::ComputeSegmentDirections(int row, int column, VEXMathVector* directions, short& count) const {
  const bool isRow = column < 0;
  const Ends ends = EndsOf(isRow ? _segmentColumn : _segmentRow);
  // The ends are sorted, so the directions don't depend on which end was picked.
  const int low = std::min(ends.near, ends.far), high = std::max(ends.near, ends.far), line = isRow ? row : column;
  const auto at = [&](int beside, int along) {
    const int i = isRow ? beside : along, j = isRow ? along : beside;
    return IsInGrid(i, j) ? std::optional(_grid(i, j)) : std::nullopt;
  };
  // Neighbouring lines are compared at the same place, a third of the way from the low end. A line
  // outside the grid gives nothing, and way makes a null vector of that.
  const auto third = [&](int beside) -> std::optional<VEXMathPoint> {
    const auto first = at(beside, low), second = at(beside, high);
    return first && second ? std::optional(*first + (*second - *first) / 3) : std::nullopt;
  };
  const auto way = [](const std::optional<VEXMathPoint>& from, const std::optional<VEXMathPoint>& to) {
    return from && to ? *to - *from : VEXMathVector();
  };
  const VEXMathVector along = way(at(line, low), at(line, high));
  const VEXMathVector up = way(third(line), third(line + 1)), down = way(third(line), third(line - 1));
  // Whatever was picked, 0 and 1 lead to the next and the previous row, 2 and 3 to the next and
  // the previous column. HasLineTowards reads the index by this order, so the two must be changed
  // together.
  const VEXMathVector ways[] = {isRow ? up : along, isRow ? down : -along, isRow ? along : up, isRow ? -along : down};
  std::copy_n(ways, 4, directions);
  count = 4;
  const auto factory = GetCurrentGeoFactory();
  // Flipping the last bit pairs 0 with 1 and 2 with 3. For row 0 the way to the previous row is
  // null and becomes the reverse of the way to the next. If both of a pair are null, as across a
  // mesh of a single row, they stay so.
  for (int i = 0; factory && i < count; ++i)
    if (directions[i].SquareNorm() <= factory->GetToleranceObject().GetSquaredLengthTolerance())
      directions[i] = -directions[i ^ 1];
}

/// Whether the mesh has a line in this direction from the point that is held. A segment goes on to its far end.
bool VEXKyCPMesh::HasLineTowards(const VEXMathGridOfPoints& grid, int index) const {
  // Index 3, for example, is a step of -1 in columns, and index 0 a step of +1 in rows.
  const bool alongRows = index < 2;
  const int step = index % 2 ? -1 : 1, held = alongRows ? _currentRow : _currentColumn,
            reference = alongRows ? _segmentRow : _segmentColumn;
  // Along a held segment only the way from near to far counts: with reference 2 that is the step
  // +1, with -3 the step -1.
  if (held < 0)
    return EndsOf(reference).far - EndsOf(reference).near == step;
  // The absolute value of a reference is its near end, 2 for 2 and 3 for -3, so the neighbour is
  // looked up from the end that was picked.
  const int row = _currentRow < 0 ? std::abs(_segmentRow) : _currentRow,
            column = _currentColumn < 0 ? std::abs(_segmentColumn) : _currentColumn;
  VEXMathPoint here, next;
  // A neighbour that coincides with the point, as at a degenerate border, counts as missing, for
  // no direction can be taken from it.
  return grid.GetPoint(row, column, here) &&
         grid.GetPoint(row + (alongRows ? step : 0), column + (alongRows ? 0 : step), next) &&
         here.DistanceTo(next) > VEXKyGetPartResolution();
}

bool VEXKyCPMesh::GetLeadingDirection(const VEXMathGridOfPoints& grid, VEXMathVector& direction, short& index) const {
  if (FAILED(GetManipulatedDirection(direction)))
    return false;
  GetManipulatedDirection(index);
  // The direction turns round only when the mesh has a line on the opposite side and none on this
  // one. On the last row, index 0 thus becomes 1 and the vector is reversed with it. If neither
  // side has a line, it stays as it was.
  if (_supportType != VEXKyMeshLines || index < 0 || HasLineTowards(grid, index) || !HasLineTowards(grid, index ^ 1))
    return true;
  direction = -direction;
  index ^= 1;
  return true;
}

/// Between those at both ends, if these can be compared.
HRESULT VEXKyCPMesh::ComputeElementDirectionsOfSegment(int row, int column, VEXKyPTSupportType support,
                                                       VEXMathVector* directions, short& count) const {
  const Ends ends = EndsOf(column < 0 ? _segmentColumn : _segmentRow);
  const auto read = [&](int at, VEXMathVector* found, short& number) {
    return ComputeElementDirections(row < 0 ? at : row, column < 0 ? at : column, support, found, number);
  };
  const HRESULT result = read(ends.near, directions, count);
  VEXMathVector others[4];
  short otherCount = 0;
  // If the far end fails or has another number of directions, those of the near end stand alone.
  // Otherwise the two are added and brought to unit length: (1, 0, 0) and (0, 1, 0) give about
  // (0.71, 0.71, 0), while opposite ones cancel to a null vector.
  if (SUCCEEDED(result) && SUCCEEDED(read(ends.far, others, otherCount)) && otherCount == count)
    for (int i = 0; i < count; ++i)
      directions[i] = UnitOrNull(directions[i] + others[i]);
  return result;
}
