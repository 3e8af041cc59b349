#pragma once

#include <algorithm>
#include <limits>

#include "VEXKyCPLine.h"
#include "VEXKyCPParameters.h"

/// The selected points of a mesh, read once: a selection that is asked point by point searches for each.
class VEXKyCPMarks : public VEXMathGrid<char> {
public:
  VEXKyCPMarks(const VEXKyCPParameters* parameters, int mesh, const VEXMathGridOfPoints& grid)
      : VEXMathGrid(grid.GetNbRows(), grid.GetNbColumns()) {
    VEXKyPTSelection* found = nullptr;
    if (parameters)
      parameters->GetSelection(mesh, found);
    const auto selection = VEXVar<VEXKyPTSelection>::Take(found);
    _isThere = selection;
    if (selection)
      IsAll(*selection) ? MarkAll() : Mark(*selection);
  }
  bool IsThere() const { return _isThere; } // there is a selection, though maybe of no point
  bool HasPoints() const { return _high[0] >= 0; }

  // The first and the last row or column that has one.
  int GetFirst(int direction) const { return _low[direction - 1]; }
  int GetLast(int direction) const { return _high[direction - 1]; }

  /// The first selected place of a line on the way from one place to another, both included; -1 for none.
  int FindOn(const VEXKyCPLine& line, int from, int to) const {
    for (int place = from, step = from <= to ? 1 : -1;; place += step) {
      if (line.At(*this, place))
        return place;
      if (place == to)
        return -1;
    }
  }

private:
  bool IsAll(const VEXKyPTSelection& selection) const {
    int total = 0, selected = 0;
    selection.GetSelectionInfo(total, selected);
    return !IsEmpty() && selected == total && total == GetNbRows() * GetNbColumns() &&
           selection.IsSelected(GetNbRows() - 1, GetNbColumns() - 1);
  }
  void MarkAll() {
    std::fill_n(GetArray(), GetNbRows() * GetNbColumns(), 1);
    _low[0] = _low[1] = 0, _high[0] = GetNbRows() - 1, _high[1] = GetNbColumns() - 1;
  }
  void Mark(const VEXKyPTSelection& selection) {
    VEXRawCollint rows, columns;
    selection.GetSelection(rows, columns);
    for (auto row = rows.begin(), column = columns.begin(); row != rows.end(); ++row, ++column)
      if (Set(*row, *column, 1)) {
        _low[0] = std::min(_low[0], *row), _high[0] = std::max(_high[0], *row);
        _low[1] = std::min(_low[1], *column), _high[1] = std::max(_high[1], *column);
      }
  }

  bool _isThere = false;
  int _low[2] = {std::numeric_limits<int>::max(), std::numeric_limits<int>::max()}, _high[2] = {-1, -1};
};
