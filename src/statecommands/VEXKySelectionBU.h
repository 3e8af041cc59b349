#pragma once

#include "VEXISpecObject.h"
#include "VEXKyBackUp.h"

/// What was selected in a state of a command, with the support of each feature at its position.
class VEXKySelectionBU : public VEXKyBackUp {
public:
  void GetSelection(VEXListValVEXISpecObject_var& features, VEXListValVEXISpecObject_var& supports) const;
  void SetSelection(const VEXListValVEXISpecObject_var& features, const VEXListValVEXISpecObject_var& supports);

  void Refresh() override {} // whoever selects reads it back
  VEXKyBackUp* Duplicate() const override { return new VEXKySelectionBU(*this); }
  void Copy(const VEXKyBackUp* other) override;                 // of another kind: nothing is selected
  int IsEqual(const VEXKyBackUp*) const override { return -1; } // unknown
  VEXString ClassName() const override { return "VEXKySelectionBU"; }

private:
  VEXListValVEXISpecObject_var _features, _supports;
};
