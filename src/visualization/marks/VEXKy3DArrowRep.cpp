#include "VEXKy3DArrowRep.h"

void VEXKy3DArrowRep::Modify(const VEXMathPointf& start, const VEXMathPointf& end) {
  if (auto* arrow = Get<VEXKy3DArrowGP>()) {
    arrow->Modify(start, end); // the bounding element stays: in a drawing one of this kind hides nothing
    return;
  }
  Hold(new VEXKy3DArrowGP(start, end));
  VEX3DBoundingSphere around(start, 0, 100);
  around.SetState(2);
  SetBoundingElement(around);
}
