#pragma once

#include <vector>

#include "VEXBaseUnknown.h"

/// What few objects need: of a part its whole, of a whole its parts and its callback manager.
struct VEXObjectRecord {
  struct Part {
    const void* key; // the binding or the extension's descriptor that made it
    VEXBaseUnknown* object;
  };

  VEXBaseUnknown* whole = nullptr;
  std::vector<Part> parts;
  VEXCallbackManager* callbacks = nullptr;

  static VEXBaseUnknown* FindPart(const VEXBaseUnknown& whole, const void* key);
  static void AddPart(VEXBaseUnknown& whole, const void* key, VEXBaseUnknown* part); // takes it over
};
