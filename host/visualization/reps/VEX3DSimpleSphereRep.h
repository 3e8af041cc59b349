#pragma once

#include "VEX3DRep.h"
#include "VEXPrimitiveRep.h"

/// A ball, cut into so many parts around.
class VEX3DSimpleSphereRep : public VEXPrimitiveRep<VEX3DSimpleSphereRep, VEX3DRep> {
public:
  VEX3DSimpleSphereRep(const VEXMathPointf& centre, float radius, int parts = 32);
};
