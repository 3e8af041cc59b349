#pragma once

#include "VEX2DRep.h"
#include "VEXKy2DHiddenAreaGP.h"
#include "VEXKyPrimitiveRep.h"

/// A hidden area of a flat view by itself. The radius is in units of the view.
class VEXKy2DHiddenAreaRep : public VEXKyPrimitiveRep<VEX2DRep, VEXKy2DHiddenAreaGP> {
public:
  VEXKy2DHiddenAreaRep() = default; // nothing can be hit until it is told where
  VEXKy2DHiddenAreaRep(const VEXMathPoint2D& centre, float radius, unsigned char visible) : _visible(visible) {
    Modify(centre, radius);
  }
  void Modify(const VEXMathPoint2D& centre, float radius);

private:
  unsigned char _visible = 0;
};
