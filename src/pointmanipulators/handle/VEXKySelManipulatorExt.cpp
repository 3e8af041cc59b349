/*
 * Keeps what the mouse is on in several forms side by side: a row and column, a grid, one point, a
 * pair of points, and an array of points. A setter stores its own form and leaves the others as
 * they were, and it does not touch the type, which is set apart; a reader therefore has to ask for
 * the type to know which form counts. The array is held as malloc memory that this object frees.
 */
#include "VEXKySelManipulatorExt.h"

#include <cstdlib>

VEXKySelManipulatorExt::~VEXKySelManipulatorExt() { std::free(_selPoints); }

HRESULT VEXKySelManipulatorExt::GetManipulatorSelType(VEXKySelManipulatorType& type) const {
  type = _selType;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::SetManipulatorSelType(VEXKySelManipulatorType type) {
  _selType = type;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::GetSelPosition(int& row, int& column) const {
  row = _selRow, column = _selColumn;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::GetSelPosition(VEXMathPoint*& points, int& count) const {
  if (!_selPoints)
    return E_FAIL;
  count = _selPointCount;
  // A count of zero or less gives size 0, so there is no copy and the answer is E_FAIL. By then
  // count has been written, points has not.
  const std::size_t size = sizeof(VEXMathPoint) * static_cast<std::size_t>(std::max(count, 0));
  auto* copy = size > 0 ? static_cast<VEXMathPoint*>(std::malloc(size)) : nullptr;
  if (!copy)
    return E_FAIL;
  std::copy_n(_selPoints, count, copy);
  points = copy;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::GetSelPosition(VEXMathGridOfPoints& grid) const {
  grid = _selGrid;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::GetSelPosition(VEXMathPoint& first, VEXMathPoint& second) const {
  first = _selFirstPoint, second = _selSecondPoint;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::GetSelPosition(VEXMathPoint& point) const {
  point = _selPoint;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::SetSelPosition(const VEXMathGridOfPoints& grid) {
  _selGrid = grid;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::SetSelPosition(const VEXMathPoint& first, const VEXMathPoint& second) {
  _selFirstPoint = first, _selSecondPoint = second;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::SetSelPosition(const VEXMathPoint& point) {
  _selPoint = point;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::SetSelPosition(int row, int column) {
  _selRow = row, _selColumn = column;
  return S_OK;
}

HRESULT VEXKySelManipulatorExt::SetSelPosition(VEXMathPoint* points, int count) {
  // The same array may be set again, say with another count, and must survive that, as it is
  // stored right after. With nullptr the old array is just released.
  if (points != _selPoints)
    std::free(_selPoints);
  _selPoints = points;
  _selPointCount = count;
  return S_OK;
}
