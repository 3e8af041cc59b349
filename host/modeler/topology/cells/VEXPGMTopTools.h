#pragma once

#include "VEXBody.h"

struct VEXPGMTopTools {
  /// An empty body to put the face into.
  static VEXBody* CreateBodyWithTheSameTypeOf(const VEXFace*, VEXGeoFactory* factory, int = 1) {
    return factory->CreateBody();
  }
};
