#pragma once

/// The point of a text's box that is put on its position.
enum VEXAnchorPoint {
  VEXBottomLeft,
  VEXBottomCenter,
  VEXBottomRight,
  VEXMiddleLeft,
  VEXMiddleCenter,
  VEXMiddleRight,
  VEXTopLeft,
  VEXTopCenter,
  VEXTopRight
};
