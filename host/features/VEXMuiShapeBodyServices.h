#pragma once

#include "VEXClass.h"

/// Takes features out of their shape body while they are written. Parts have no shape bodies: what was asked last is
/// only kept.
struct VEXMuiShapeBodyServices {
  static void ManageObjectInShapeBody(VEXBaseUnknown* object, int mode) { lastMode = object ? mode : lastMode; }
  static inline int lastMode = 1; // 0: out, 1: back
};
