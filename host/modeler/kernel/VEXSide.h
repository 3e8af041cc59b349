#pragma once

/// One of the four sides of a surface, as a line runs along it.
struct VEXSide {
  bool isAlongU = false, isHigh = false, isReversed = false; // without these: at the low end of u, running up v

  bool IsSameAs(const VEXSide& other) const { return isAlongU == other.isAlongU && isHigh == other.isHigh; }
  bool IsOppositeTo(const VEXSide& other) const { return isAlongU == other.isAlongU && isHigh != other.isHigh; }
};
