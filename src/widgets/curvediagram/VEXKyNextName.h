#pragma once

#include <string>

#include "VEXKyWord.h"
#include "VEXString.h"

/// A word with a number that rises each time.
template <VEXKyWord word, int first = 0> VEXString VEXKyNextName() {
  static int next = first;
  return VEXString(word.letters) + std::to_string(next++).c_str();
}
