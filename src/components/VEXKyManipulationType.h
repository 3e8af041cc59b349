#pragma once

/// How a point is dragged.
enum VEXKyManipulationType : int {
  VEXKyDragInPlane = 0,
  VEXKyDragAlongFirstLine = 1, // one of its first two directions
  VEXKyDragAlongLaterLine = 2
};
