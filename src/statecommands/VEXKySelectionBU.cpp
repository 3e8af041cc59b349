/*
 * Stores a selection as two lists; Copy takes over those of another backup only when it is of the
 * same class.
 */
#include "VEXKySelectionBU.h"

void VEXKySelectionBU::GetSelection(VEXListValVEXISpecObject_var& features,
                                    VEXListValVEXISpecObject_var& supports) const {
  features = _features;
  supports = _supports;
}

void VEXKySelectionBU::SetSelection(const VEXListValVEXISpecObject_var& features,
                                    const VEXListValVEXISpecObject_var& supports) {
  _features = features;
  _supports = supports;
}

void VEXKySelectionBU::Copy(const VEXKyBackUp* other) {
  const auto* selection = dynamic_cast<const VEXKySelectionBU*>(other);
  // The cast also lets derived classes through, so the names are compared, too. Null fails the
  // cast and empties both lists.
  if (selection && selection->ClassName() == ClassName())
    *this = *selection;
  else
    SetSelection({}, {});
}
