#pragma once

/// Where a value of one range stands in another one; the ends stand exactly at its ends. All values of an empty range
/// stand at `byDefault`.
inline float VEXKyMapRange(float value, float from0, float from1, float to0, float to1, float byDefault) {
  if (from0 == from1)
    return byDefault;
  return value == from1 ? to1 : to0 + (value - from0) * ((to1 - to0) / (from1 - from0));
}
