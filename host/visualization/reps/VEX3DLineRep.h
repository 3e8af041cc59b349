/*
 * Shows a fixed polyline of two points.
 */
#pragma once

#include "VEX3DPolylineGP.h"
#include "VEX3DRep.h"
#include "VEXPrimitiveRep.h"

/// A segment.
class VEX3DLineRep : public VEXPrimitiveRep<VEX3DLineRep, VEX3DRep> {
public:
  VEX3DLineRep(const VEXMathPointf& from, const VEXMathPointf& to) {
    const VEXMathPointf ends[] = {from, to};
    Show(new VEX3DPolylineGP(&ends[0].x, 2));
    // The sphere sits on the middle: a length of 10 gives radius 5.
    SetBoundingElement({from + (to - from) / 2, from.DistanceTo(to) / 2});
  }
};
