/*
 * Keeps a growable list of ints in the order they were added, duplicates included. Reading by
 * index throws std::out_of_range outside the list.
 */
#pragma once

#include <algorithm>
#include <vector>

/// Integers, from 0.
class VEXMathSetOfLongs {
public:
  explicit VEXMathSetOfLongs(int room = 0) { _values.reserve(static_cast<std::size_t>(std::max(room, 0))); }
  VEXMathSetOfLongs(int number, const int* values) : _values(values, values + number) {}

  int GetNumberOfLongs() const { return static_cast<int>(_values.size()); }
  int GetLong(int i) const { return _values.at(static_cast<std::size_t>(i)); }
  const int* GetLongArray() const { return _values.data(); }
  void AddLong(int value) { _values.push_back(value); }
  void AddSet(const VEXMathSetOfLongs& other) {
    // The copy lets a set be added to itself, because insert must not be given iterators into the
    // vector it is growing.
    const std::vector<int> copy = other._values;
    _values.insert(_values.end(), copy.begin(), copy.end());
  }
  void AutoInvert() { std::reverse(_values.begin(), _values.end()); }
  void Reset() { _values.clear(); }

private:
  std::vector<int> _values;
};
