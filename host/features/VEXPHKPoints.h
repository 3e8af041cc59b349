#pragma once

#include "VEXStartUp.h"

/// Points that follow what they lie on: a curve, a surface, a cloud.
struct VEXPHKPoints {
  static VEXStartUp& OnCurve();   // Curve, Reference; Ratio of the length from the reference, or the start, to the end
  static VEXStartUp& OnSurface(); // Surface, Reference, Direction; Length along it, then down to the surface
  static VEXStartUp& OnCloud();   // Cloud, Reference: the nearest one
};
