/*
 * Enters a record in its feature's current transaction and flips it between done and undone.
 */
#include "VEXKyFeatureRecord.h"

#include "VEXSpecObjServices.h"

namespace {
constexpr unsigned Undone = 1; // of the state
}

void VEXKyFeatureRecord::Register() {
  VEXSpecTransaction* transaction = _feature ? VEXSpecObjServices::GetCurrentTransaction(_feature) : nullptr;
  if (!transaction)
    return;
  transaction->Register(this);
  _isRegistered = true;
}

void VEXKyFeatureRecord::Turn(bool back, VEXOsmSetOfVEXISpecObject** touched) {
  // A call for the state that it already has does nothing: two mRefuse in a row go back once.
  if (!_feature || back == ((_state & Undone) != 0))
    return;
  back ? GoBack() : GoForth();
  _state ^= Undone;
  if (touched && *touched)
    (*touched)->Add(_feature);
}
