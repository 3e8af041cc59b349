#pragma once

#include "VEX3DRep.h"
#include "VEXKyPrimitiveRep.h"
#include "VEXKySnapDirGP.h"
#include "VEXMathLine.h"

/// The dashed guide of a direction that has snapped onto a line. It is born hidden, and never hit.
class VEXKySnapDirRep : public VEXKyPrimitiveRep<VEX3DRep, VEXKySnapDirGP> {
public:
  VEXKySnapDirRep();
  void Modify(const VEXMathLine& reference, const VEXMathLine& snapped, const VEXUnicodeString& label);
};
