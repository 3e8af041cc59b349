#pragma once

/// What is acquired where the pointer finds something by itself. Agents for whole features read the same values as
/// kinds of geometry.
enum VEXKyAutoDetectAcquType : int {
  VEXKyAutoDetectPoint = 0,
  VEXKyAutoDetectWire = 1,
  VEXKyAutoDetectCurves = 0,
  VEXKyAutoDetectSurfaces = 1
};
