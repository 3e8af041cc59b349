/*
 * Shows a square with sides of the given size, fixed at construction.
 */
#pragma once

#include "VEX3DPolylineGP.h"
#include "VEX3DRep.h"
#include "VEXPrimitiveRep.h"

/// The outline of a square in a plane, around a point.
class VEX3DPlanRep : public VEXPrimitiveRep<VEX3DPlanRep, VEX3DRep> {
public:
  VEX3DPlanRep(const VEXMathPointf& origin, const VEXMathDirectionf& first, const VEXMathDirectionf& second,
               float size) {
    const VEXMathVectorf u = first * (size / 2), v = second * (size / 2);
    // The first corner comes again at the end to close the outline.
    const VEXMathPointf corners[] = {origin + u + v, origin - u + v, origin - u - v, origin + u - v, origin + u + v};
    Show(new VEX3DPolylineGP(&corners[0].x, 5));
    // With perpendicular directions the corners lie about 0.71 of size away, well within this
    // radius.
    SetBoundingElement({origin, size});
  }
};
