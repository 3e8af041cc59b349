#include "VEXKyHiddenAreaRep.h"

void VEXKyHiddenAreaRep::Modify(const VEXMathPoint& centre, float radius) {
  if (auto* area = Get<VEXKyHiddenAreaGP>())
    area->Modify(centre, radius);
  else
    Hold(new VEXKyHiddenAreaGP(centre, radius));
  VEX3DBoundingSphere around(VEXMathPointf(centre), 0, radius + 30);
  around.SetState(2);
  SetBoundingElement(around);
}
