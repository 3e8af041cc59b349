/*
 * Puts one rep at a time on display, wrapped in an object that joins the current editor's set.
 * That set is remembered, so updates and removal reach it even if another editor has become
 * current.
 */
#include "VEXKyShownFigure.h"

#include "VEX3DRep.h"
#include "VEXKyShowInPart.h"
#include "VEXKyShownHandle.h"

void VEXKyShownFigure::Show(VEX3DRep* rep) {
  Hide();
  VEXKyShowInPart(rep);
  _object = VEXKy3DISO_var::Take(new VEXKy3DISO(rep));
  _set = VEXKyShownHandle::GetCurrentSet();
  if (_set)
    _set->AddElement(_object);
}

void VEXKyShownFigure::Hide() {
  if (_set)
    _set->RemoveElement(_object);
  _set = nullptr;
  _object = nullptr; // which ends the rep
}

VEX3DRep* VEXKyShownFigure::GetRep() const { return _object ? static_cast<VEX3DRep*>(_object->GetRep()) : nullptr; }

void VEXKyShownFigure::SetVisible(bool isVisible) {
  VEX3DRep* rep = GetRep();
  if (!rep)
    return;
  // The mode is the reverse of the flag: a visible figure gets 0.
  rep->SetShowMode(!isVisible);
  if (_set)
    _set->UpdateElement(_object);
}
