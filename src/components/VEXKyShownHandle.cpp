/*
 * Keeps at most one handle and leads it through its life: Make ends the former one, Show adds the
 * new one to the interactive set, and End takes it out and requests its destruction. Without a
 * set, Show and Update do nothing.
 */
#include "VEXKyShownHandle.h"

#include "VEXFrmEditor.h"

VEXISO_var VEXKyShownHandle::GetCurrentSet() {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  return editor ? editor->GetISO() : nullptr;
}

VEXKy3DVisuHandle* VEXKyShownHandle::Make(VEXCommand* owner, const VEXString& name, VEX3DRep* rep) {
  End();
  _handle = new VEXKy3DVisuHandle(owner, name, 1, 1, 1, rep, VEXManipulationGeometry::NoManipulation, 1);
  return _handle;
}

void VEXKyShownHandle::Show() {
  if (_set && _handle)
    _set->AddElement(_handle);
}

void VEXKyShownHandle::Update() {
  if (_set && _handle)
    _set->UpdateElement(_handle);
}

// Can be called repeatedly, since the handle is null after the first time.
void VEXKyShownHandle::End() {
  if (!_handle)
    return;
  if (_set)
    _set->RemoveElement(_handle);
  _handle->SetFather(nullptr);
  _handle->RequestDelayedDestruction();
  _handle = nullptr;
}
