/*
 * Lets the program work in millimetres while the slider underneath holds metres. Values and limits
 * are converted on the way in and back on the way out, depending on the kind of unit; other kinds
 * pass unchanged. The kind therefore has to be set before values and limits, because changing it
 * later converts nothing that is already stored.
 */
#include "VEXKyDlgSlider.h"

#include "VEXKyUnitDisplay.h"
#include "VEXParmDictionary.h"
#include "VEXPqxNumbersDisplay.h"

VEXKyDlgSlider::VEXKyDlgSlider(VEXDialog* parent, const VEXString& name, std::uint64_t style, TypeOfUnity kind)
    : VEXDlgSlider(parent, name, style) {
  SetTypeOfUnit(kind);
}

void VEXKyDlgSlider::SetTypeOfUnit(TypeOfUnity kind) {
  _kind = kind;
  // The cast relies on both enumerations using the same numbers for none, length and angle.
  SetUnit(VEXKyGetHostUnit(static_cast<TypeOfUnit>(kind)));
  const VEXIPqxMagnitude_var magnitude = kind == LengthUnity  ? VEXParmDictionary::LengthType()
                                         : kind == AngleUnity ? VEXParmDictionary::AngleType()
                                                              : VEXIPqxMagnitude_var();
  SetPrecision(VEXPqxNumbersDisplay::GetRWDecimalsNbProperty(magnitude), 0);
}

double VEXKyDlgSlider::ConvertFromCurrentUnitToModel(double value) const {
  // A host value of 0.25 becomes 250 for a length and stays 0.25 for an angle.
  return _kind == LengthUnity ? value * 1000 : value;
}

double VEXKyDlgSlider::ConvertFromModelToCurrentUnit(double value) const {
  return _kind == LengthUnity ? value / 1000 : value;
}

float VEXKyDlgSlider::SetCurrentValue(float value, int notify) {
  return VEXDlgSlider::SetCurrentValue(static_cast<float>(ConvertFromModelToCurrentUnit(value)), notify);
}

float VEXKyDlgSlider::GetCurrentValue() const {
  return static_cast<float>(ConvertFromCurrentUnitToModel(VEXDlgSlider::GetCurrentValue()));
}

void VEXKyDlgSlider::SetRange(float minimum, float maximum, int steps) {
  // The number of steps is a count and has no unit, so it passes unconverted: 0 to 2000 in 10
  // steps becomes 0 to 2 in 10 steps.
  VEXDlgSlider::SetRange(static_cast<float>(ConvertFromModelToCurrentUnit(minimum)),
                         static_cast<float>(ConvertFromModelToCurrentUnit(maximum)), steps);
}

void VEXKyDlgSlider::SetRange(float minimum, float maximum, float steps) {
  // The cast to int selects the other overload, which converts the limits; they are passed on as
  // they came, or they would be divided twice.
  SetRange(minimum, maximum, static_cast<int>(ConvertFromModelToCurrentUnit(steps)));
}

void VEXKyDlgSlider::GetRange(float& minimum, float& maximum, int& steps) const {
  VEXDlgSlider::GetRange(minimum, maximum, steps);
  minimum = static_cast<float>(ConvertFromCurrentUnitToModel(minimum));
  maximum = static_cast<float>(ConvertFromCurrentUnitToModel(maximum));
}
