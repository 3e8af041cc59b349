#pragma once

#include "VEXBody.h"

struct VEXCldTopServices {
  /// A new body of one edge, straight from point to point; null when these make none.
  static VEXBody* CreatePolyline(VEXGeoFactory*, const int& number, const double* xyz, const unsigned char&);
};
