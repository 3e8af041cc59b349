#pragma once

#include "VEXGeometry.h"

/// Puts points onto clouds of either form, fast enough for each move of a mouse.
struct VEXCldProjectionManager {
  static void Load(VEXGeometry* cloud);   // makes ready what the first question would wait for
  static void Unload(VEXGeometry* cloud); // the next normal is chosen afresh
  /// The foot on the plane through the points round about; beyond the rim of the cloud the nearest point. The normal
  /// keeps to the side of the last answer; without a plane it is the nearest point and Z. 0: no points, nothing
  /// touched.
  static int Project(const VEXMathPoint&, VEXGeometry* cloud, VEXMathPoint& foot, VEXMathVector& normal);
};
