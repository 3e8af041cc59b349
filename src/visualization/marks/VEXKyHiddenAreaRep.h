#pragma once

#include "VEX3DRep.h"
#include "VEXKyHiddenAreaGP.h"
#include "VEXKyPrimitiveRep.h"

/// A hidden area by itself.
class VEXKyHiddenAreaRep : public VEXKyPrimitiveRep<VEX3DRep, VEXKyHiddenAreaGP> {
public:
  VEXKyHiddenAreaRep() = default; // nothing can be hit until it is told where
  VEXKyHiddenAreaRep(const VEXMathPoint& centre, float radiusInMillimetres) { Modify(centre, radiusInMillimetres); }
  void Modify(const VEXMathPoint& centre, float radiusInMillimetres, bool isPoint = false);
};
