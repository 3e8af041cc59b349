#pragma once

/// The part of a window that a viewpoint fills, in pixels from the lower left corner. Without size it is the whole
/// window.
struct VEXViewport {
  float x = 0, y = 0, width = 0, height = 0;

  bool IsWhole() const { return width <= 0 || height <= 0; }
};
