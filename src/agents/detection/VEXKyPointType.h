#pragma once

/// What a new point lies on.
enum VEXKyPointType {
  VEXKyPointOnOtherSupport = -1,
  VEXKyPointInSpace = 0,
  VEXKyPointOnCurve = 1,
  VEXKyPointOnSurface = 2,
  VEXKyPointOnCloud = 3
};
