#pragma once

#include "VEX3DRep.h"
#include "VEXKy3DArrowGP.h"
#include "VEXKyPrimitiveRep.h"

/// An arrow between two points of the model.
class VEXKy3DArrowRep : public VEXClass<VEXKy3DArrowRep, VEXKyPrimitiveRep<VEX3DRep, VEXKy3DArrowGP>, VEX3DRep> {
public:
  VEXKy3DArrowRep(const VEXMathPointf& start, const VEXMathPointf& end) { Modify(start, end); }
  void Modify(const VEXMathPointf& start, const VEXMathPointf& end);
};
