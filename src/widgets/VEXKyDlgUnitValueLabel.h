#pragma once

#include "VEXDlgLabel.h"
#include "VEXKyDlgSpinner.h"

/// A label that shows one value of the model in the user's current unit.
class VEXKyDlgUnitValueLabel : public VEXClass<VEXKyDlgUnitValueLabel, VEXDlgLabel> {
public:
  VEXKyDlgUnitValueLabel(VEXDialog* parent, const VEXString& name, TypeOfUnit, std::uint64_t style);

  void SetMagnitudeValue(double value);
  void SetToErrorValue() { SetTitle("--"); }

private:
  TypeOfUnit _kind;
};
