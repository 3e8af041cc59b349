/*
 * Works out where a control point goes when the hand moves: by a part of the move itself, or along
 * a way of its own such as a mesh line. The constructor reads support, direction, geometry and
 * snap mode once, so that Move can be asked for point after point. Move chooses the vector, with
 * the help of FindWay, and Shift adds it and lets the geometry, if there is one, correct the
 * target. Grid and parameters are held by reference and must outlive the guide.
 */
#include "VEXKyCPGuide.h"

#include <memory>

#include "VEXKyManipulationFunctions.h"

bool VEXKyGetLineWay(const VEXMathGridOfPoints& grid, int row, int column, int index, VEXMathVector& way) {
  // Index 0 steps a row forward and 1 a row back, 2 and 3 do the same with columns. Index 3, for
  // instance, gives stepRow 0 and stepColumn -1.
  const int sense = index % 2 ? -1 : 1, stepRow = index < 2 ? sense : 0, stepColumn = index < 2 ? 0 : sense;
  VEXMathPoint next;
  const VEXMathPoint here = grid(row, column);
  // In the last of 4 rows, index 0 looks for row 4, finds none and takes the way from row 2 to row
  // 3 instead.
  if (grid.GetPoint(row + stepRow, column + stepColumn, next))
    way = next - here;
  else if (grid.GetPoint(row - stepRow, column - stepColumn, next))
    way = here - next;
  else
    return false;
  way.Normalize();
  return true;
}

VEXKyCPGuide::VEXKyCPGuide(const VEXKyCPParameters& parameters, int mesh, const VEXMathGridOfPoints& grid,
                           const VEXMathVector& move)
    : _parameters(parameters), _grid(grid), _move(move), _length(move.Norm()), _mesh(mesh) {
  VEXMathVector direction(1, 0, 0);
  parameters.GetParameter(VEXKyCPSupportId, _support);
  parameters.GetManipulationDirection(direction, _directionIndex);
  parameters.GetGeometry(mesh, _geometry);
  parameters.GetSnapMode(_snaps);
  // The sign lets points with their own way go backwards: a move of length 5 against the direction
  // counts as -5 along each way.
  if (direction * move < 0)
    _length = -_length;
}

bool VEXKyCPGuide::FindWay(int row, int column, VEXMathVector& way) const {
  if (_directionIndex < 0 || _directionIndex > 3)
    return false;
  if (_support == VEXKyMeshLines)
    return VEXKyGetLineWay(_grid, row, column, _directionIndex, way);
  VEXMathVector directions[4];
  short count = 0;
  if (FAILED(_parameters.GetElementDirections(_mesh, row, column, _support, directions, count)) ||
      _directionIndex >= count)
    return false;
  way = directions[_directionIndex];
  return true;
}

bool VEXKyCPGuide::Move(int row, int column, double part, VEXMathPoint& point) const {
  if (_support < VEXKyCompassNormal || _support > VEXKyElementTangent)
    return false;
  // These comparisons rely on the order of VEXKyPTSupportType, so its values cannot be rearranged
  // freely.
  const bool goesAlong = _support <= VEXKyScreenPlane || _snaps || _directionIndex == -1; // along none of them: freely
  VEXMathVector way;
  if (!goesAlong && !FindWay(row, column, way))
    return false;
  return Shift(row, column, goesAlong ? _move * part : way * (part * _length), point);
}

bool VEXKyCPGuide::Shift(int row, int column, const VEXMathVector& by, VEXMathPoint& point) const {
  const VEXMathPoint from = _grid(row, column);
  VEXMathPoint to = from + by;
  if (_geometry) {
    const VEXKyManipulationType type = _directionIndex < 0   ? VEXKyDragInPlane
                                       : _directionIndex < 2 ? VEXKyDragAlongFirstLine
                                       : _directionIndex < 4 ? VEXKyDragAlongLaterLine
                                                             : VEXKyDragInPlane;
    VEXMathVector* directions = nullptr;
    short count = 0;
    const HRESULT result = GetElementDirections(_geometry, from, to, static_cast<VEXKyPTSupportType>(_support), type,
                                                to, directions, count);
    // Owns the array before the result is tested, so that it is freed on the failing path as well.
    const std::unique_ptr<VEXMathVector[]> ended(directions);
    if (FAILED(result))
      return false;
  }
  point = to;
  return true;
}
