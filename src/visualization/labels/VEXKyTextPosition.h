#pragma once

/// Where the caption of an image stands, and with which of its sides it is in line.
enum VEXKyTextPosition : int {
  VEXKyBelowLeft,
  VEXKyBelowCentre,
  VEXKyBelowRight,
  VEXKyAboveLeft,
  VEXKyAboveCentre,
  VEXKyAboveRight,
  VEXKyLeftTop,
  VEXKyLeftCentre,
  VEXKyLeftBottom,
  VEXKyRightTop,
  VEXKyRightCentre,
  VEXKyRightBottom
};
