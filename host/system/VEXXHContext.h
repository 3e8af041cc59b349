#pragma once

#include <utility>

#include "VEXError.h"

/// The protected block: a host error ends it and is a failure; anything else passes on.
struct VEXXHContext {
  template <class F> static bool Run(F body) { // false: a VEXError ended it
    return Run(std::move(body), [](const VEXError&) {});
  }
  template <class F, class H> static bool Run(F body, H onError) {
    try {
      body();
      return true;
    } catch (const VEXError& error) {
      onError(error);
      return false;
    }
  }
};
