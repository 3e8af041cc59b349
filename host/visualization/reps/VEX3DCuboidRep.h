#pragma once

#include "VEX3DRep.h"
#include "VEXPrimitiveRep.h"

/// The edges of a box: a corner and the three edges that leave it.
class VEX3DCuboidRep : public VEXPrimitiveRep<VEX3DCuboidRep, VEX3DRep> {
public:
  explicit VEX3DCuboidRep(int) {} // nothing to see until it is modified
  VEX3DCuboidRep(const VEXMathPointf& corner, const VEXMathVectorf& a, const VEXMathVectorf& b, const VEXMathVectorf& c,
                 int) {
    Modify(corner, a, b, c);
  }
  void Modify(const VEXMathPointf& corner, const VEXMathVectorf& a, const VEXMathVectorf& b, const VEXMathVectorf& c,
              float = 0);
  void SetViewMode(int, int, int) {} // edges are all there is
};
