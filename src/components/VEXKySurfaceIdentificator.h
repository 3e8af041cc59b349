#pragma once

#include "VEXKyIdentificator.h"

/// What a surface is picked for.
enum VEXKySurfaceId : int { VEXKyFirstSupportForFillet, VEXKySecondSupportForFillet };

/// Labels a surface, above its middle.
class VEXKySurfaceIdentificator : public VEXClass<VEXKySurfaceIdentificator, VEXKyIdentificator> {
public:
  VEXKySurfaceIdentificator(VEXCommand* father, const VEXISpecObject_var&, const VEXKySurfaceId& role);

private:
  static HRESULT ComputeIdTagPosition(const VEXISpecObject_var&, VEXMathPoint&, VEXMathDirection&);
};
