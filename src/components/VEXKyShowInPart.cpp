/*
 * Places a figure by the transformation of the current part placement; null is ignored.
 */
#include "VEXKyShowInPart.h"

#include "VEX3DRep.h"
#include "VEXKyPartPlacement.h"

void VEXKyShowInPart(VEX3DRep* rep) {
  if (rep)
    rep->SetMatrix(VEX4x4Matrix(VEXKyPartPlacement::GetCurrent().GetTransformation()));
}
