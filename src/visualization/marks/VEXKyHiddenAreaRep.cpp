/*
 * Changes the held area in place or makes the first one, then renews the bounding sphere from
 * centre and radius.
 */
#include "VEXKyHiddenAreaRep.h"

void VEXKyHiddenAreaRep::Modify(const VEXMathPoint& centre, float radius, bool isPoint) {
  if (auto* area = Get<VEXKyHiddenAreaGP>())
    area->Modify(centre, radius, isPoint);
  else
    Hold(new VEXKyHiddenAreaGP(centre, radius, isPoint));
  VEX3DBoundingSphere around(VEXMathPointf(centre), 0, radius + 30);
  around.SetState(2);
  SetBoundingElement(around);
}
