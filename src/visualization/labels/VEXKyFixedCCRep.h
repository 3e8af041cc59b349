#pragma once

#include <array>

#include "VEX3DRep.h"
#include "VEXKyFixedArrowGP.h"
#include "VEXKyPrimitiveRep.h"

/// How two curves or surfaces meet: an arrow for each value above the tolerance, with that value. In this order a
/// distance (millimetres), an angle (degrees) and a difference of curvature (per cent).
class VEXKyFixedCCRep : public VEX3DRep {
public:
  /// The last index is that of the arrays, up to 2. Nothing is shown when one of them is null.
  VEXKyFixedCCRep(const double* values, const VEXMathPoint* points, const VEXMathDirection* directions,
                  short lastIndex) {
    Modify(values, points, directions, lastIndex);
  }
  void Modify(const double* values, const VEXMathPoint*, const VEXMathDirection*, short lastIndex);
  VEXKyFixedCCRep(const VEXKyFixedCCRep&) = delete;

  void DrawShading(VEXRender&, int) override;

private:
  std::array<VEXKyHeldGP<VEXKyFixedArrowGP>, 3> _arrows;
};
