#pragma once

#include <optional>
#include <utility>

#include "VEXSurface.h"

/// One of the four sides of a surface, as a line runs along it.
struct VEXSurfaceSide {
  bool isAlongU = false, isHigh = false, isReversed = false;
  bool isWhole = true; // from corner to corner

  /// The side that both places lie on. Borders of real bodies lie a little inside.
  static std::optional<VEXSurfaceSide> Find(const VEXSurface*, const VEXSurParam& from, const VEXSurParam& to);
  std::pair<VEXSurParam, VEXSurParam> GetCorners(const VEXSurface*) const;
  bool IsSameAs(const VEXSurfaceSide& other) const { return isAlongU == other.isAlongU && isHigh == other.isHigh; }
  bool IsOppositeTo(const VEXSurfaceSide& other) const { return isAlongU == other.isAlongU && isHigh != other.isHigh; }
};
