#pragma once

#include "VEX3DRep.h"
#include "VEXKy3DShadedPlaneGP.h"
#include "VEXKyPrimitiveRep.h"

/// A square of a plane, of constant size on the screen.
class VEXKy3DShadedPlaneRep : public VEXKyPrimitiveRep<VEX3DRep, VEXKy3DShadedPlaneGP> {
public:
  VEXKy3DShadedPlaneRep(const VEXMathPlane& plane, float sizeInMillimetres, unsigned char filled,
                        unsigned char outlined, unsigned char third) {
    Hold(new VEXKy3DShadedPlaneGP(plane, sizeInMillimetres, filled, outlined, third));
    SetBoundingElement({VEXMathPointf(plane.GetOrigin()), 0, sizeInMillimetres});
  }
};
