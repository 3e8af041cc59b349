#pragma once

#include <algorithm>

#include "VEXNotification.h"

/// A text known when the code is compiled.
template <std::size_t N> struct VEXKyConstantText {
  consteval VEXKyConstantText(const char (&text)[N]) { std::copy_n(text, N, characters); }
  char characters[N];
};

/// The name of an event that is published without a notification of its own: it has a descriptor from the first use on.
template <VEXKyConstantText name> const char* VEXKyEventName() {
  static const char* const known = fct_RetrieveMetaObject(name.characters, 1, VEXNotification::MetaObject(), "VEXNull",
                                                          "VorlineResources", sizeof(VEXNotification))
                                       ->GetName();
  return known;
}
