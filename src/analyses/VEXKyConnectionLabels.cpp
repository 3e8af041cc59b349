#include "VEXKyConnectionLabels.h"

#include "VEXKyShowInPart.h"
#include "VEXKyShownHandle.h"

VEXKyConnectionLabels::VEXKyConnectionLabels() : _set(VEXKyShownHandle::GetCurrentSet()) {
  VEXKyShowInPart(_rep);
  if (_set)
    _set->AddElement(_element);
}

VEXKyConnectionLabels::~VEXKyConnectionLabels() {
  if (_set)
    _set->RemoveElement(_element);
}
