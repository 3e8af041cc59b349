#pragma once

#include "VEXText.h"

/// Names, keys, paths.
class VEXString : public VEXTextOf<VEXString> {
public:
  VEXString(const char* text = nullptr) : VEXTextOf(text) {}
  explicit VEXString(int number) : VEXTextOf(std::to_string(number).c_str()) {}
};
