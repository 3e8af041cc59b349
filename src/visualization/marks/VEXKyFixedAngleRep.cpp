/*
 * Builds an angle in one of two forms, either centred on a bisector and bare, or running from a
 * start side with text and arrow head. Both replace the primitive and then set bounds to match.
 */
#include "VEXKyFixedAngleRep.h"

#include "VEXKyLabels.h"

void VEXKyFixedAngleRep::Modify(const VEXMathPoint& point, const VEXMathDirection& bisector,
                                const VEXMathDirection& normal, double angle, const VEXMathVector& offset, float size) {
  // The primitive turns forwards from its start side, so that side is first turned back by half:
  // 60 degrees run from -30 to 30 about the bisector.
  const VEXMathVector startSide = VEXMathVector(bisector).Rotate(-normal, angle / 2 * VEXDegreeToRadian);
  Hold(new VEXKyFixedAngleGP(point, normal, startSide, angle, nullptr, size, offset, 0));
  SetReach(point, offset.Norm() + size);
}

void VEXKyFixedAngleRep::Modify(const VEXMathPoint& point, const VEXMathDirection& startSide,
                                const VEXMathDirection& normal, double angle, const VEXUnicodeString* text,
                                float size) {
  VEXUnicodeString written;
  if (text)
    written = *text;
  else
    written.BuildFromNum(angle, "%.2f");
  Hold(new VEXKyFixedAngleGP(point, normal, startSide, angle, written.ConvertToChar(), size, {}, 1));
  // Matches the 2 millimetres the primitive adds to the radius before its text.
  constexpr float gap = 2;
  SetReach(point, size + gap + VEXKyGetWidthOfLabel(written));
}

void VEXKyFixedAngleRep::SetReach(const VEXMathPoint& point, double reach) {
  // Leaves half as much again for margin: a reach of 20 gives 30.
  VEX3DBoundingSphere around(VEXMathPointf(point), 0, static_cast<float>(1.5 * reach));
  around.SetState(2);
  SetBoundingElement(around);
}
