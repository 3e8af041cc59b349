/*
 * Keeps a value in model units beside the text that shows it in the user's units. Setting a value
 * clamps it, writes the text and remembers that text; reading parses the text only if it differs
 * from the remembered one, so an untouched value loses no digits to the display. Typing and the
 * arrows end in the same redraw and the same notification to the father. Limits have to be set
 * before the value, since each display clamps the stored value itself.
 */
#include "VEXKyDlgSpinner.h"

#include <algorithm>
#include <cmath>

#include "VEXKyUnitDisplay.h"
#include "VEXKyUnitServices.h"
#include "VEXMathConstant.h"
#include "VEXParmDictionary.h"
#include "VEXPqxContext.h"

VEXKyDlgSpinner::VEXKyDlgSpinner(VEXDialog* parent, const VEXString& name, std::uint64_t, TypeOfUnit kind)
    : VEXDlgSpinner(parent, name, 0xC0000) {
  SetTypeOfUnit(kind);
  Listen();
}

VEXKyDlgSpinner::VEXKyDlgSpinner(const VEXKyDlgSpinner& other)
    : VEXDlgSpinner(other), _kind(other._kind), _value(other._value), _minimum(other._minimum),
      _maximum(other._maximum), _step(other._step), _shown(other._shown) {
  // The copy subscribes for itself, so that its own typing and arrows reach its own callbacks.
  Listen();
}

void VEXKyDlgSpinner::Listen() {
  AddAnalyseNotificationCB(this, GetSpinnerModifyNotification(), &VEXKyDlgSpinner::ValueTyped);
  AddAnalyseNotificationCB(this, GetSpinnerArrowUpNotification(), &VEXKyDlgSpinner::ArrowPressed, VEXDataOfInt(1));
  AddAnalyseNotificationCB(this, GetSpinnerArrowDownNotification(), &VEXKyDlgSpinner::ArrowPressed, VEXDataOfInt(-1));
}

void VEXKyDlgSpinner::SetTypeOfUnit(TypeOfUnit kind) {
  _kind = kind;
  SetUnit(VEXKyGetHostUnit(kind));
}

// The minimum is applied last and so wins if the limits are reversed. With the initial limits 0
// and 1, a value of 5 becomes 1.
double VEXKyDlgSpinner::Clamp(double value) const { return std::max(std::min(value, _maximum), _minimum); }

void VEXKyDlgSpinner::Show() {
  // Passed by reference: the stored value is clamped along with the text, and widening the limits
  // later does not bring the old one back.
  ConvertValueToString(_value, _shown);
  SetText(_shown, 0);
}

void VEXKyDlgSpinner::SetValue(double value, int) {
  _value = value;
  Show();
}

float VEXKyDlgSpinner::SetCurrentValue(float value, int) {
  SetValue(value);
  return 0;
}

double VEXKyDlgSpinner::GetValue() {
  double read = _value;
  // When the text can't be converted, the last stored value is the answer.
  if (ConvertStringToValue(GetText(), read))
    _value = read;
  return _value;
}

void VEXKyDlgSpinner::ConvertValueToString(double& value, VEXUnicodeString& text) const {
  value = Clamp(value);
  text = VEXKyWriteInCurrentUnit(value, _kind);
}

/// False when the unit is not available. A length may be followed by anything: its number is in the current unit. What
/// begins with no number leaves the value.
bool VEXKyDlgSpinner::ConvertStringToValue(const VEXUnicodeString& text, double& value) const {
  const bool isAngle = _kind == AngleUnit;
  if (!isAngle && _kind != LengthUnit && _kind != InverseLengthUnit && _kind != InverseLength2Unit) {
    if (!(text == _shown))
      VEXPqxContext::AtoR(text, value);
    return true;
  }
  // Inverse lengths need the length magnitude too, but only as a sign that units are available;
  // the angle branch alone converts with it.
  const VEXIPqxMagnitude_var magnitude = isAngle ? VEXParmDictionary::AngleType() : VEXParmDictionary::LengthType();
  if (!magnitude)
    return false;
  if (double number = 0; !(text == _shown) && text.ConvertToNum(number)) {
    if (isAngle) { // with its unit; one that is unknown counts as degrees
      VEXUnicodeString stripped = text;
      stripped.Strip();
      // The magnitude answers in radians and the model wants degrees: about 1.5708 becomes 90.
      if (magnitude->ConvertToValue(stripped, number) == VEXPqx::True)
        number *= 180 / VEXPI;
    } else if (_kind == LengthUnit)
      GetLengthInMM(number, number);
    else
      number = VEXKyInverseLengthToModel(number, _kind);
    value = number;
  }
  // Runs for untouched text as well, so limits changed since the last display take effect on
  // reading.
  value = Clamp(value);
  return true;
}

void VEXKyDlgSpinner::ValueTyped(VEXCommand*, VEXNotification*, void*) {
  // Reading first stores the typed number; the redraw then replaces the text with the clamped
  // value in the usual notation.
  GetValue();
  ShowAndTell();
}

/// The stored value counts: text that was typed and not yet validated is replaced.
void VEXKyDlgSpinner::ArrowPressed(VEXCommand*, VEXNotification*, void* direction) {
  _value += VEXIntOfData(direction) * _step;
  // With a step of 0.1, three presses down from 0.3 leave about -2.8e-17, far below the threshold
  // of 1e-7, so the value becomes exactly 0. The limits are applied afterwards by the redraw.
  if (std::abs(_value) < 1e-6 * _step) // what rounding leaves of zero
    _value = 0;
  ShowAndTell();
}

void VEXKyDlgSpinner::ShowAndTell() {
  Show();
  SendNotification(GetFather(), GetSpinnerModifyNotification());
}

void VEXKyDlgSpinner::SetMinMaxStep(double minimum, double maximum, double step) {
  _minimum = minimum;
  _maximum = maximum;
  _step = step;
}

void VEXKyDlgSpinner::GetMinMaxStep(double& minimum, double& maximum, double& step) const {
  minimum = _minimum;
  maximum = _maximum;
  step = _step;
}

void VEXKyDlgSpinner::SetRange(float minimum, float maximum, int steps) {
  // From 0 to 10 in 4 steps gives a step of 2.5.
  SetMinMaxStep(minimum, maximum, steps > 0 ? (static_cast<double>(maximum) - minimum) / steps : _step);
}

void VEXKyDlgSpinner::GetRange(float& minimum, float& maximum, float& step) const {
  minimum = static_cast<float>(_minimum);
  maximum = static_cast<float>(_maximum);
  step = static_cast<float>(_step);
}

void VEXKyDlgSpinner::GetRange(float& minimum, float& maximum, int& steps) const {
  minimum = static_cast<float>(_minimum);
  maximum = static_cast<float>(_maximum);
  // The quotient is rounded: 0 to 1 with a step of 0.3 gives 3. A step of 0 or less gives 0 and
  // avoids the division.
  const double count = _step > 0 ? std::round((_maximum - _minimum) / _step) : 0;
  // The count is limited before the cast, because converting a double beyond the range of int is
  // undefined. Reversed limits give 0.
  steps = static_cast<int>(std::clamp(count, 0.0, 2147483647.0));
}
