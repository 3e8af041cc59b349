#pragma once

#include "VEXError.h"

/// One of several borders cannot be matched.
class VEXBorderError : public VEXError {
public:
  VEXBorderError(const VEXError& reason, std::size_t at) : VEXError(reason), border(at) {}
  const std::size_t border; // its number, from 0 on
};
