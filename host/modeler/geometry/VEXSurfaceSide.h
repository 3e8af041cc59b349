#pragma once

#include <optional>
#include <utility>

#include "VEXSide.h"
#include "VEXSurface.h"

/// A side of a surface on which a border lies.
struct VEXSurfaceSide : VEXSide {
  bool isWhole = true; // the border runs from corner to corner

  /// The side that both places lie on. Borders of real bodies lie a little inside.
  static std::optional<VEXSurfaceSide> Find(const VEXSurface*, const VEXSurParam& from, const VEXSurParam& to);
  std::pair<VEXSurParam, VEXSurParam> GetCorners(const VEXSurface*) const;
};
