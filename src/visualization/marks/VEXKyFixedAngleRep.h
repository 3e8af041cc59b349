#pragma once

#include "VEX3DRep.h"
#include "VEXKyFixedAngleGP.h"
#include "VEXKyPrimitiveRep.h"

/// An angle at a point, of constant size on the screen. Sizes and offsets are millimetres, angles degrees.
class VEXKyFixedAngleRep : public VEXKyPrimitiveRep<VEX3DRep, VEXKyFixedAngleGP> {
public:
  /// An arc to both sides of its bisector.
  VEXKyFixedAngleRep(const VEXMathPoint& point, const VEXMathDirection& bisector, const VEXMathDirection& normal,
                     double angle, const VEXMathVector& offset, float size) {
    Modify(point, bisector, normal, angle, offset, size);
  }
  /// An arrow from a side, with a text; the angle itself when that is null.
  VEXKyFixedAngleRep(const VEXMathPoint& point, const VEXMathDirection& startSide, const VEXMathDirection& normal,
                     double angle, const VEXUnicodeString* text, float size) {
    Modify(point, startSide, normal, angle, text, size);
  }
  void Modify(const VEXMathPoint&, const VEXMathDirection& bisector, const VEXMathDirection& normal, double angle,
              const VEXMathVector& offset, float size);
  void Modify(const VEXMathPoint&, const VEXMathDirection& startSide, const VEXMathDirection& normal, double angle,
              const VEXUnicodeString* text, float size);

private:
  void SetReach(const VEXMathPoint&, double reach);
};
