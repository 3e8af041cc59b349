/*
 * Stores a table in one vector, row after row, so that it can also be handed out as a plain array.
 * The call operator takes its indices unchecked, while Get and Set, open to derived classes, test
 * them first.
 */
#pragma once

#include <vector>

/// Rows and columns from 0; rows run along U, so a curve is n rows by 1 column.
template <class T> class VEXMathGrid {
public:
  VEXMathGrid() = default;
  VEXMathGrid(int rows, int columns) { Resize(rows, columns); }

  int GetNbRows() const { return _rows; }
  int GetNbColumns() const { return _columns; }
  int IsEmpty() const { return _items.empty(); }
  void Resize(int rows, int columns) { // keeps the common part, the rest is zero
    // Filled aside, because a new column count moves the items: (1, 0) is item 3 with three
    // columns and item 4 with four.
    VEXMathGrid resized;
    // If either count is not positive both become 0, so 5 by 0 ends as 0 by 0.
    resized._rows = rows > 0 && columns > 0 ? rows : 0;
    resized._columns = rows > 0 && columns > 0 ? columns : 0;
    resized._items.resize(static_cast<std::size_t>(resized._rows) * static_cast<std::size_t>(resized._columns));
    for (int i = 0; i < resized._rows && i < _rows; ++i)
      for (int j = 0; j < resized._columns && j < _columns; ++j)
        resized(i, j) = (*this)(i, j);
    *this = std::move(resized);
  }

  T& operator()(int i, int j) { return _items[static_cast<std::size_t>(i) * _columns + j]; }
  const T& operator()(int i, int j) const { return _items[static_cast<std::size_t>(i) * _columns + j]; }

protected:
  int Get(int i, int j, T& item) const { // 0 outside, nothing touched
    if (!Holds(i, j))
      return 0;
    item = (*this)(i, j);
    return 1;
  }
  int Set(int i, int j, const T& item) {
    if (!Holds(i, j))
      return 0;
    (*this)(i, j) = item;
    return 1;
  }
  // Valid until the next Resize, which replaces the vector.
  T* GetArray() { return _items.empty() ? nullptr : _items.data(); } // row by row
  const T* GetArray() const { return _items.empty() ? nullptr : _items.data(); }

private:
  bool Holds(int i, int j) const { return i >= 0 && i < _rows && j >= 0 && j < _columns; }

  int _rows = 0, _columns = 0;
  std::vector<T> _items;
};
