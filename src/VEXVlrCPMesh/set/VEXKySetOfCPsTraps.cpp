// Control points are selected by a rectangle over the view, in all meshes at once.

#include "VEXKySetOfCPs.h"

HRESULT VEXKySetOfCPs::CreateTrapSelection() {
  if (_withTrapSelection == 1 && _traps.Open())
    UpdateTrapSelection(-1);
  return E_FAIL; // what callers have always got
}

HRESULT VEXKySetOfCPs::UpdateTrapSelection(int position) {
  if (!_traps.IsOpen())
    return E_FAIL;
  const HRESULT result = _traps.Lend(position);
  ShowCountsOfAllMeshes();
  return result;
}

void VEXKySetOfCPs::TrapBeginSelectionModified(const char*, void*, VEXNotification*, void*, int) {
  UpdateTrapSelection(-1);
}

void VEXKySetOfCPs::TrapSelectionModified(const char*, void*, VEXNotification*, void*, int) {
  if (!_traps.IsOpen())
    return;
  _traps.TakeCaught();
  ForgetLastMove();
  ShowCountsOfAllMeshes();
}
