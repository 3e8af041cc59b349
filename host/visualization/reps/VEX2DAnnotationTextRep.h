#pragma once

#include "VEX2DAnnotationTextGP.h"
#include "VEX2DRep.h"
#include "VEXPrimitiveRep.h"

/// One text in a flat view. Its anchor lies on the origin.
class VEX2DAnnotationTextRep : public VEXPrimitiveRep<VEX2DAnnotationTextRep, VEX2DRep> {
public:
  VEX2DAnnotationTextRep(const VEXMathPoint2Df& origin, const VEXUnicodeString& text,
                         VEXAnchorPoint anchor = VEXBottomLeft) {
    Show(new VEX2DAnnotationTextGP(origin, text, anchor));
  }
};
