/*
 * Connects one set of control points to the shared trap selection. Between Open and Close the
 * owner hears the begin and the moves of each drag. Lend registers a mesh by the owner and its
 * position, and TakeCaught reads the result by the same key and writes it into the edited
 * selection.
 */
#include "VEXKyCPTraps.h"

#include "VEXKySetOfCPs.h"

bool VEXKyCPTraps::Open() {
  if (_shared)
    return false;
  _shared = VEXVar<VEXKyCPTrapSelection>::Take(VEXKyCPTrapSelection::GetInstance());
  _callbacks = {
      _owner.AddCallback(_shared, VEXKyCPTrapSelection::GetBeginManipulateEvent(),
                         &VEXKySetOfCPs::TrapBeginSelectionModified),
      _owner.AddCallback(_shared, VEXKyCPTrapSelection::GetManipulateEvent(), &VEXKySetOfCPs::TrapSelectionModified)};
  return true;
}

void VEXKyCPTraps::Close() {
  // The callbacks go before the shared object is released, which may be its end.
  for (const int callback : std::exchange(_callbacks, {}))
    _owner.RemoveCallback(nullptr, callback);
  TakeBack();
  _shared = nullptr;
}

HRESULT VEXKyCPTraps::Lend(int position) {
  // Stays so if nothing is open or no mesh has the position.
  HRESULT result = E_FAIL;
  _edited.Each([&](int at, VEXKyCPMesh& mesh) {
    if (!_shared || (position != -1 && position != at))
      return;
    VEXMathGridOfPoints grid;
    VEXRawCollint rows, columns;
    mesh.GetPosition(grid);
    result = _shared->UpdateTrapSelection(at, &_owner, grid);
    // Without a selection, the empty lists clear what an earlier Lend had set.
    if (const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(at))
      selection->GetSelection(rows, columns);
    _shared->UpdateTrapSelection(at, &_owner, rows, columns);
  });
  return result;
}

void VEXKyCPTraps::TakeBack() {
  if (_shared)
    _shared->RemoveTrapSelection(&_owner);
}

void VEXKyCPTraps::TakeCaught() {
  bool isAnySelected = false;
  _edited.Each([&](int position, VEXKyCPMesh& mesh) {
    const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position);
    VEXRawCollint rows, columns;
    if (!selection)
      return;
    // A mesh that was not lent keeps its selection, which still counts below.
    if (_shared && SUCCEEDED(_shared->GetTrapSelection(position, &_owner, rows, columns))) {
      selection->SetSelected(rows, columns);
      _edited.SetSelection(position, selection);
    }
    isAnySelected |= _edited.CountPoints(position).second > 0;
    if (isAnySelected)
      mesh.SetSubSelectionMode(1); // a drag takes all of them along
  });
}
