#pragma once

#include <algorithm>
#include <vector>

/// A growable list whose positions run from 1. A position outside 1..Size reads as an empty value, and what is written
/// there is lost. Pointers are never owned.
template <class T> class VEXList {
public:
  VEXList() = default;
  explicit VEXList(int capacity) { _items.reserve(static_cast<std::size_t>(std::max(capacity, 0))); }

  int Size() const { return static_cast<int>(_items.size()); }
  T& operator[](int position) { return Holds(position) ? _items[position - 1] : Nothing(); }
  const T& operator[](int position) const { return Holds(position) ? _items[position - 1] : Nothing(); }
  auto begin() { return _items.begin(); }
  auto end() { return _items.end(); }
  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }

  void Append(const T& item) { _items.push_back(item); }
  void Append(const VEXList& other) {
    const std::vector<T> copy = other._items; // it may be this list
    _items.insert(_items.end(), copy.begin(), copy.end());
  }
  void InsertAt(int position, const T& item) { // beyond the end it appends
    const int index = std::clamp(position, 1, Size() + 1) - 1;
    _items.insert(_items.begin() + index, T(item));
  }
  void RemovePosition(int position) {
    if (Holds(position))
      _items.erase(_items.begin() + position - 1);
  }
  void RemoveValue(const T& item) { RemovePosition(Locate(item)); }
  void RemoveAll() { _items.clear(); }

  int Locate(const T& item, int from = 1) const { // 0 = absent
    for (int position = std::max(from, 1); position <= Size(); ++position)
      if (_items[position - 1] == item)
        return position;
    return 0;
  }
  void RemoveDuplicates() { // keeps the first of each
    VEXList once;
    for (const T& item : _items)
      if (!once.Locate(item))
        once.Append(item);
    *this = once;
  }
  VEXList Intersection(const VEXList& other) const {
    VEXList common;
    for (const T& item : _items)
      if (other.Locate(item) && !common.Locate(item))
        common.Append(item);
    return common;
  }
  void QuickSort() { std::sort(_items.begin(), _items.end()); } // ascending

private:
  bool Holds(int position) const { return position >= 1 && position <= Size(); }
  static T& Nothing() {
    static thread_local T nothing{};
    return nothing = T{};
  }

  std::vector<T> _items;
};

template <class T> using VEXListVal = VEXList<T>;
template <class T> using VEXListPtr = VEXList<T*>;
