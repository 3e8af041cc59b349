/*
 * Holds a bag of figures in the interactive set of the current editor, for derived classes to
 * fill. Apply alone decides on visibility, from the active, hidden and suspended flags; without an
 * editor, or after Clean, it does nothing.
 */
#include "VEXKyCPVisualAid.h"

#include "VEXFrmEditor.h"
#include "VEXKyShowInPart.h"

VEXKyCPVisualAid::VEXKyCPVisualAid() : _bag(new VEX3DBagRep) {
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor())
    _set = editor->GetISO();
  _bag->SetPickMode(1);
  _bag->SetShowMode(1, 0);
  _object = VEXKy3DISO_var::Take(new VEXKy3DISO(_bag));
  if (_set)
    _set->AddElement(_object);
}

void VEXKyCPVisualAid::Clean() {
  if (_set && _object)
    _set->RemoveElement(_object);
  _bag = nullptr;
  _object = nullptr; // with its reps
  _set = nullptr;
}

HRESULT VEXKyCPVisualAid::SetActive(unsigned char active) {
  _isActive = active;
  Apply();
  return S_OK;
}

void VEXKyCPVisualAid::Apply() const {
  if (!_bag || !_set)
    return;
  const bool shown = _isActive && !_isHidden && !_isSuspended;
  _bag->SetShowFreeMode(!shown);
  _bag->SetShowMode(!shown, 0);
  _set->UpdateElement(_object);
}

void VEXKyCPVisualAid::PlaceBag() const { VEXKyShowInPart(_bag); }

void VEXKyCPVisualAid::Empty() const {
  // The loop ends only because Destroy also takes the child out of the bag.
  while (_bag && _bag->GetNbChildren() > 0)
    _bag->GetChild(_bag->GetNbChildren() - 1)->Destroy();
}
