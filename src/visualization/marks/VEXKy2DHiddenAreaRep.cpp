/*
 * Makes a new circle at each change, since its centre and radius are const, and bounds it anew.
 */
#include "VEXKy2DHiddenAreaRep.h"

void VEXKy2DHiddenAreaRep::Modify(const VEXMathPoint2D& centre, float radius) {
  Hold(new VEXKy2DHiddenAreaGP(centre, radius, _visible));
  VEX2DBoundingSphere around(VEXMathPoint2Df(centre), radius, radius + 30);
  around.SetState(2);
  SetBoundingElement(around);
}
