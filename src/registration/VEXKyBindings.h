#pragma once

#include <span>

/// Which class of the library answers which interface.
struct VEXKyBinding {
  const char* className;
  const char* interfaceName;
};

/// All of them, in the order in which they are made when the library is loaded.
std::span<const VEXKyBinding> VEXKyGetBindings();
