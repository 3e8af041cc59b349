/*
 * Writes a model value as text in the user's current unit and makes it the label's title; the kind
 * given at construction decides how the value is written.
 */
#include "VEXKyDlgUnitValueLabel.h"

#include "VEXKyUnitDisplay.h"

VEXKyDlgUnitValueLabel::VEXKyDlgUnitValueLabel(VEXDialog* parent, const VEXString& name, TypeOfUnit kind,
                                               std::uint64_t style)
    : VEXClass(parent, name, style), _kind(kind) {}

void VEXKyDlgUnitValueLabel::SetMagnitudeValue(double value) {
  if (_kind == PercentUnit)
    SetTitle(VEXKyWriteInCurrentUnit(value, NumberUnit) + "%");
  else // squares of lengths have no unit here
    SetTitle(VEXKyWriteInCurrentUnit(value, _kind == InverseLength2Unit ? NoUnit : _kind));
}
