/*
 * Shows a polyline of two points, and replaces it with a new one at each Modify.
 */
#pragma once

#include "VEX2DPolylineGP.h"
#include "VEX2DRep.h"
#include "VEXPrimitiveRep.h"

/// A segment in a flat view.
class VEX2DLineRep : public VEXPrimitiveRep<VEX2DLineRep, VEX2DRep> {
public:
  VEX2DLineRep(const VEXMathPoint2Df& from, const VEXMathPoint2Df& to) { Modify(from, to); }
  void Modify(const VEXMathPoint2Df& from, const VEXMathPoint2Df& to) {
    // Side by side, the ends read as plain floats.
    const VEXMathPoint2Df ends[] = {from, to};
    Show(new VEX2DPolylineGP(&ends[0].x, 2));
  }
};
