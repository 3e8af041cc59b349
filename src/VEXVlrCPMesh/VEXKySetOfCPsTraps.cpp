// Control points are selected by a rectangle over the view, in all meshes at once.

#include "VEXKySetOfCPs.h"

// Takes part only when _withTrapSelection is 1 and no trap selection is held yet; a second call
// therefore cannot add the callbacks twice. The closing update hands over the points of all edited
// meshes at once, before the first drag.
HRESULT VEXKySetOfCPs::CreateTrapSelection() {
  if (_withTrapSelection != 1 || _trapSelection)
    return E_FAIL;
  _trapSelection = VEXVar<VEXKyCPTrapSelection>::Take(VEXKyCPTrapSelection::GetInstance());
  _trapCallbacks = {
      AddCallback(_trapSelection, VEXKyCPTrapSelection::GetBeginManipulateEvent(),
                  &VEXKySetOfCPs::TrapBeginSelectionModified),
      AddCallback(_trapSelection, VEXKyCPTrapSelection::GetManipulateEvent(), &VEXKySetOfCPs::TrapSelectionModified)};
  UpdateTrapSelection(-1);
  return E_FAIL; // what callers have always got
}

void VEXKySetOfCPs::RemoveTrapSelection() {
  // The member is emptied before the loop starts, so a second call finds no callbacks left to
  // remove.
  for (const int callback : std::exchange(_trapCallbacks, {}))
    RemoveCallback(nullptr, callback);
  if (_trapSelection)
    _trapSelection->RemoveTrapSelection(this);
  _trapSelection = nullptr;
}

HRESULT VEXKySetOfCPs::UpdateTrapSelection(int position) {
  if (!_trapSelection)
    return E_FAIL;
  HRESULT result = E_FAIL;
  _edited.Each([&](int at, VEXKyCPMesh& mesh) {
    // A position of -1 stands for all edited meshes, any other number for the one at that
    // position. With -1 the result is that of the mesh visited last; it stays E_FAIL if no mesh
    // matches.
    if (position != -1 && position != at)
      return;
    VEXMathGridOfPoints grid;
    VEXRawCollint rows, columns;
    mesh.GetPosition(grid);
    result = _trapSelection->UpdateTrapSelection(at, this, grid);
    // Without a selection the two lists stay empty, and the trap selection is still updated with
    // them.
    if (const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(at))
      selection->GetSelection(rows, columns);
    _trapSelection->UpdateTrapSelection(at, this, rows, columns);
  });
  ShowCountsOfAllMeshes();
  return result;
}

void VEXKySetOfCPs::TrapBeginSelectionModified(const char*, void*, VEXNotification*, void*, int) {
  UpdateTrapSelection(-1);
}

void VEXKySetOfCPs::TrapSelectionModified(const char*, void*, VEXNotification*, void*, int) {
  if (!_trapSelection)
    return;
  bool isAnySelected = false;
  _edited.Each([&](int position, VEXKyCPMesh& mesh) {
    const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position);
    VEXRawCollint rows, columns;
    if (!selection)
      return;
    // On failure the selection of this mesh is left as it was, yet its points are still counted
    // below.
    if (SUCCEEDED(_trapSelection->GetTrapSelection(position, this, rows, columns))) {
      selection->SetSelected(rows, columns);
      _edited.SetSelection(position, selection);
    }
    int total = 0, selected = 0;
    selection->GetSelectionInfo(total, selected);
    isAnySelected |= selected > 0;
    if (isAnySelected)
      mesh.SetSubSelectionMode(1); // a drag takes all of them along
  });
  ForgetLastMove();
  ShowCountsOfAllMeshes();
}
