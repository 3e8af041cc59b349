/*
 * Keeps the selected places twice: a vector remembers the order of selecting, and a set tells fast
 * whether a place is in. A change has to reach both, or IsSelected and GetSelection would
 * disagree. The size of the grid serves to spread -1 over whole rows or columns and to drop places
 * when the grid shrinks.
 */
#include "VEXKyPTSelection.h"

#include <algorithm>

HRESULT VEXKyPTSelection::Empty() {
  _selected.clear();
  _index.clear();
  return S_OK;
}

HRESULT VEXKyPTSelection::SetNumberOfPoints(int rows, int columns) {
  _rowCount = rows;
  _columnCount = columns;
  const auto isOutside = [&](const Place& place) { return place.row >= rows || place.column >= columns; };
  std::erase_if(_selected, isOutside);
  std::erase_if(_index, isOutside);
  return S_OK;
}

HRESULT VEXKyPTSelection::SetSelected(const VEXRawCollint& rows, const VEXRawCollint& columns) {
  if (rows.Size() != columns.Size())
    return E_FAIL;
  Empty();
  // The collections count from 1, the rows and columns in them from 0.
  for (int i = 1; i <= rows.Size(); ++i)
    _selected.push_back({rows[i], columns[i]});
  _index.insert(_selected.begin(), _selected.end());
  return S_OK;
}

// In a grid of 3 rows and 4 columns, row 1 with column -1 gives (1, 0) to (1, 3), and -1 twice
// gives all 12 places, row by row.
std::vector<VEXKyPTSelection::Place> VEXKyPTSelection::GetPlaces(int row, int column) const {
  std::vector<Place> places;
  for (int i = row < 0 ? 0 : row; i < (row < 0 ? _rowCount : row + 1); ++i)
    for (int j = column < 0 ? 0 : column; j < (column < 0 ? _columnCount : column + 1); ++j)
      places.push_back({i, j});
  return places;
}

HRESULT VEXKyPTSelection::SetSelected(int row, int column, unsigned char select) {
  bool hasChanged = false;
  for (const Place& place : GetPlaces(row, column))
    if (select != 1) {
      hasChanged |= _index.erase(place) > 0;
    } else if (_index.insert(place).second) {
      _selected.push_back(place);
      hasChanged = true;
    }
  // Deselecting takes places out of the index first, then sweeps the vector once, which keeps the
  // order of those that remain.
  if (select != 1 && hasChanged)
    std::erase_if(_selected, [this](const Place& place) { return !_index.contains(place); });
  return hasChanged ? S_OK : E_FAIL;
}

unsigned char VEXKyPTSelection::IsSelected(int row, int column) const {
  const std::vector<Place> places = GetPlaces(row, column);
  // With no places to test, as for -1 on an empty grid, the answer is 1.
  return std::all_of(places.begin(), places.end(), [this](const Place& place) { return _index.contains(place); });
}

HRESULT VEXKyPTSelection::GetSelection(VEXRawCollint& rows, VEXRawCollint& columns) const {
  rows = VEXRawCollint(static_cast<int>(_selected.size()));
  columns = VEXRawCollint(static_cast<int>(_selected.size()));
  for (const auto& [row, column] : _selected) {
    rows.Append(row);
    columns.Append(column);
  }
  return S_OK;
}

HRESULT VEXKyPTSelection::GetSelectionInfo(int& total, int& selected) const {
  total = _rowCount * _columnCount;
  selected = static_cast<int>(_selected.size());
  return S_OK;
}
