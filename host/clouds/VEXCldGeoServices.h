#pragma once

#include "VEXCldSetOfScans.h"

struct VEXCldGeoServices {
  /// Turns scans so that each runs like the one before it.
  static void ScansOrientation(VEXCldSetOfScans*&);
};
