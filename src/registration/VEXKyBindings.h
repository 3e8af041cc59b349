#pragma once

#include <span>

#include "VEXFillDictionary.h"

/// Which class of the library answers which interface.
struct VEXKyBinding {
  const char* className;
  const char* interfaceName;
  VEXFillDictionary (*bind)(); // null: the class is still to come
};

/// All of them, in the order in which they are made when the library is loaded.
std::span<const VEXKyBinding> VEXKyGetBindings();
