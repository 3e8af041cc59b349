#pragma once

#include <source_location>

#include "VEXError.h"

/// What a user gave cannot be used. The text comes from a message catalogue; it is the key itself when that has none.
class VEXInputError : public VEXError {
public:
  VEXInputError(const VEXString& key, const VEXString& catalogue);
};

/// An operator refuses its input, and tells where.
class VEXFrFOpeInputError : public VEXInputError {
public:
  explicit VEXFrFOpeInputError(const std::source_location& place = std::source_location::current());
};
