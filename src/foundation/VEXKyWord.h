#pragma once

#include <algorithm>
#include <cstddef>

/// A text that a template is made for.
template <std::size_t length> struct VEXKyWord {
  char letters[length];
  constexpr VEXKyWord(const char (&word)[length]) { std::copy_n(word, length, letters); }
};
