#pragma once

#include "VEX3DRep.h"
#include "VEXKy3DArcCircleGP.h"
#include "VEXKyPrimitiveRep.h"
#include "VEXUnicodeString.h"

/// An arc of constant radius on the screen, and outside its middle a label on demand.
class VEXKy3DArcCircleRep : public VEXKyPrimitiveRep<VEX3DRep, VEXKy3DArcCircleGP> {
public:
  /// The radius in millimetres, the angles in radians. With the flag 2 it has a label: the text, which stays the
  /// caller's and is read at each draw, or the angle when that is null.
  VEXKy3DArcCircleRep(const VEXMathPoint& centre, const VEXMathDirection& normal, float radius,
                      const VEXMathDirection& reference, float startAngle, float endAngle, const VEXUnicodeString* text,
                      unsigned flags);

  void DrawShading(VEXRender&, int) override;

private:
  void DrawLabel(VEXRender&, const VEXKyScreenFrame&) const;

  const VEXMathPointf _centre;
  const float _radius;
  const VEXUnicodeString* const _text;
  const bool _hasLabel;
};
