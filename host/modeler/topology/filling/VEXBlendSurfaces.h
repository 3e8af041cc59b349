#pragma once

#include <Geom_BSplineSurface.hxx>

#include "VEXBorderWay.h"
#include "VEXLaw.h"

/// One side of a blend.
struct VEXBlendSide {
  VEXBorderWay way;
  const VEXBody* support;       // null possible
  int level;                    // 0 met, 1 tangent, 2 curvature
  const VEXLaw *tension, *push; // over the way; null: 1 and 0

  bool HasEvenLaws() const {
    const auto isEven = [](const VEXLaw* law) { return !law || law->Eval(0) == law->Eval(1); };
    return isEven(tension) && isEven(push);
  }
};

/// Between borders that are lines of spline surfaces, or splines in space: the lines across those surfaces go on in the
/// blend, exactly and with the same knots. Null where borders are of another kind, or run too unevenly for that.
Handle(Geom_BSplineSurface) VEXBlendIsoparametrically(const VEXBlendSide sides[2]);

/// Between any borders, as near as the tolerance; VEXError where that fails.
Handle(Geom_BSplineSurface) VEXBlendFreely(const VEXBlendSide sides[2], double tolerance);

/// Of a strip between two borders that only meets them.
int VEXCountArcsBetween(const VEXBlendSide sides[2], double tolerance);
