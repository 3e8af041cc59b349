#pragma once

#include <algorithm>

/// The entries of a list as the services hand them out: a new array for the caller and its size; none for none.
template <class List> auto VEXKyNewArray(const List& list, int& count) {
  using Entry = typename std::iterator_traits<decltype(list.begin())>::value_type;
  count = static_cast<int>(std::distance(list.begin(), list.end()));
  Entry* array = count > 0 ? new Entry[static_cast<std::size_t>(count)] : nullptr;
  std::copy(list.begin(), list.end(), array);
  return array;
}
