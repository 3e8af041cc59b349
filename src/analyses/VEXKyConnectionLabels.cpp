/*
 * Puts the labels into the set of the editor that is current at construction and takes them out at
 * the end; without a set both steps are skipped.
 */
#include "VEXKyConnectionLabels.h"

#include "VEXKyShowInPart.h"
#include "VEXKyShownHandle.h"

VEXKyConnectionLabels::VEXKyConnectionLabels() : _set(VEXKyShownHandle::GetCurrentSet()) {
  StandInPart();
  if (_set)
    _set->AddElement(_element);
}

void VEXKyConnectionLabels::StandInPart() {
  if (_set == VEXKyShownHandle::GetCurrentSet()) // another editor knows nothing of its part
    VEXKyShowInPart(_rep);
}

VEXKyConnectionLabels::~VEXKyConnectionLabels() {
  if (_set)
    _set->RemoveElement(_element);
}
