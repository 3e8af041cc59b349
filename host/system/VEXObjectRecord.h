#pragma once

#include <vector>

#include "VEXBaseUnknown.h"

/// What few objects need: of a part its whole, of a whole its parts and its callback manager.
struct VEXObjectRecord {
  struct Part {
    const void* key;        // the binding or the extension's descriptor that made it
    VEXBaseUnknown* object; // null once it has ended: it is not made again
    bool isAdapter;
  };

  VEXBaseUnknown* whole = nullptr;
  std::vector<Part> parts;
  VEXCallbackManager* callbacks = nullptr;

  static const Part* FindPart(const VEXBaseUnknown& whole, const void* key); // null: not made yet
  static void AddPart(VEXBaseUnknown& whole, const Part&);                   // takes the object over
};
