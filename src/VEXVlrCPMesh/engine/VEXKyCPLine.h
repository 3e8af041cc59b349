#pragma once

#include <vector>

#include "VEXMathGridOfPoints.h"

/// A row (direction 1) or a column (direction 2) of a mesh. Its places are counted from 0.
struct VEXKyCPLine {
  int direction = 1, index = 0;

  int GetRow(int place) const { return direction == 1 ? index : place; }
  int GetColumn(int place) const { return direction == 1 ? place : index; }
  template <class T> static int GetNumber(const VEXMathGrid<T>& grid, int direction) { // of such lines
    return direction == 1 ? grid.GetNbRows() : grid.GetNbColumns();
  }
  /// First row, last row, first column, last column; each once. An empty mesh has none.
  template <class T> static std::vector<VEXKyCPLine> GetBorders(const VEXMathGrid<T>& grid) {
    std::vector<VEXKyCPLine> borders;
    if (grid.IsEmpty())
      return borders;
    for (const int direction : {1, 2}) {
      borders.push_back({direction, 0});
      if (const int last = GetNumber(grid, direction) - 1; last > 0)
        borders.push_back({direction, last});
    }
    return borders;
  }
  template <class T> int GetLength(const VEXMathGrid<T>& grid) const { return GetNumber(grid, 3 - direction); }
  template <class T> bool IsIn(const VEXMathGrid<T>& grid) const {
    return index >= 0 && index < GetNumber(grid, direction);
  }
  template <class T> const T& At(const VEXMathGrid<T>& grid, int place) const {
    return grid(GetRow(place), GetColumn(place));
  }
};
