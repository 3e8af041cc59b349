#pragma once

#include "VEX2DImagePixelGP.h"
#include "VEX2DRep.h"
#include "VEXPrimitiveRep.h"

/// An image in a flat view, from its lower left corner.
class VEX2DImagePixelRep : public VEXPrimitiveRep<VEX2DImagePixelRep, VEX2DRep> {
public:
  VEX2DImagePixelRep(const VEXMathPoint2Df& position, VEXPixelImage* image, int = 0, int = 0, int = 0) {
    Show(new VEX2DImagePixelGP(position, image));
  }
};
