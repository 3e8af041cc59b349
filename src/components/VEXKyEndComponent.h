#pragma once

#include "VEXVar.h"

/// Ends a component that somebody owns, and forgets it. While the event lasts, it stays readable.
template <class Component> void VEXKyEndComponent(VEXVar<Component>& component) {
  if (const VEXVar<Component> ended = std::exchange(component, nullptr)) {
    ended->CleanDependencies();
    ended->RequestDelayedDestruction();
  }
}
