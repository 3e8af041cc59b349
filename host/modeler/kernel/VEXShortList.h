/*
 * Keeps its items in an array within the object and counts those in use. Loops from begin to end
 * see only these, not the default ones behind them.
 */
#pragma once

#include <array>
#include <cstddef>
#include <initializer_list>

/// A list of so few items that it needs no memory beside itself.
template <class T, std::size_t most> class VEXShortList {
public:
  VEXShortList() = default;
  VEXShortList(std::initializer_list<T> items) {
    for (const T& item : items)
      push_back(item);
  }
  // One item more than the array holds throws std::out_of_range.
  void push_back(const T& item) { _items.at(_size++) = item; }

  std::size_t size() const { return _size; }
  // Not checked: i must be below size().
  T& operator[](std::size_t i) { return _items[i]; }
  const T& operator[](std::size_t i) const { return _items[i]; }
  const T& front() const { return _items.front(); }
  T* begin() { return _items.data(); }
  T* end() { return begin() + _size; }
  const T* begin() const { return _items.data(); }
  const T* end() const { return begin() + _size; }

private:
  std::array<T, most> _items{};
  std::size_t _size = 0;
};
