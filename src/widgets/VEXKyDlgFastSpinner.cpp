/*
 * Joins a spinner, an optional icon and two buttons that double or halve the value. The spinner
 * and the buttons all report to Actions, which works out a new value if a button was pressed and
 * then tells the father by one notification of this class. The bounds are kept here as well as in
 * the spinner, because the buttons need them. One bit of the spinner style decides whether
 * ReadValue and WriteValue use the double or the float access of the spinner.
 */
#include "VEXKyDlgFastSpinner.h"

#include <algorithm>

#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"

namespace {
constexpr std::uint64_t WithoutButtons = 0x40000000, InDoublePrecision = 0x20000;
constexpr int Factor = 2;
int counter = 0;
} // namespace

VEXKyDlgFastSpinner::VEXKyDlgFastSpinner(VEXDialog* parent, const VEXString& name, const VEXUnicodeString& shortHelp,
                                         const VEXString& icon, std::uint64_t frameStyle, std::uint64_t spinnerStyle)
    : VEXDlgFrame(parent, name, frameStyle), _spinnerStyle(spinnerStyle) {
  // The counter gives each instance a name of its own, in place of the one passed to the base
  // class.
  SetName(VEXString("VEXKyDlgFastSpinner") + VEXString(counter++));
  SetDefaultOrientation(Vertical);
  auto* field = new VEXDlgFrame(this, "Frame1", 0x80000);
  field->SetDefaultOrientation(Horizontal);
  if (!icon.IsEmpty()) {
    _icon = new VEXDlgLabel(field, "Icon");
    _icon->SetIconName(icon);
    _icon->SetShortHelp(shortHelp);
  }
  _spinner = new VEXKyDlgSpinner(field, "Spinner", spinnerStyle, NoUnit);
  _spinner->SetShortHelp(shortHelp);
  // The text is narrower when an icon takes up part of the row.
  _spinner->SetVisibleTextWidth(_icon ? 5 : 8);
  AddAnalyseNotificationCB(_spinner, _spinner->GetSpinnerModifyNotification(), &VEXKyDlgFastSpinner::Actions);
  if (frameStyle & WithoutButtons) {
    SetVerticalAttachment(0, 1, {field});
    SetVerticalAttachment(1, 4, {field});
  } else
    BuildButtons(field);
}

void VEXKyDlgFastSpinner::BuildButtons(VEXDlgFrame* field) {
  auto* buttons = new VEXDlgFrame(this, "Frame2", 0x80000);
  buttons->SetDefaultOrientation(Horizontal);
  _multiply = new VEXDlgPushButton(buttons, "ButtonMultiply");
  _divide = new VEXDlgPushButton(buttons, "ButtonDivide");
  for (VEXDlgPushButton* button : {_multiply, _divide}) {
    AddAnalyseNotificationCB(button, button->GetPushBActivateNotification(), &VEXKyDlgFastSpinner::Actions);
    // Both notifications lead to the same reaction, so each repetition doubles or halves the value
    // once more.
    AddAnalyseNotificationCB(button, button->GetPushBRepetitiveNotification(), &VEXKyDlgFastSpinner::Actions);
  }
  buttons->SetVerticalAttachment(0, 1, {_multiply});
  buttons->SetVerticalAttachment(1, 4, {_multiply});
  buttons->SetVerticalAttachment(2, 1, {_divide});
  buttons->SetVerticalAttachment(3, 4, {_divide});
  SetVerticalAttachment(0, 1, {field, buttons});
  SetVerticalAttachment(1, 4, {field, buttons});
}

const char* VEXKyDlgFastSpinner::GetResourceFilename(int level) const {
  return level > 0 ? VEXDlgFrame::GetResourceFilename(level - 1) : "VEXKyDlgFastSpinner";
}

std::vector<VEXDialog*> VEXKyDlgFastSpinner::GetParts() const {
  std::vector<VEXDialog*> parts = {_icon, _spinner, _multiply, _divide};
  // The icon and the buttons are null when the styles leave them out; dropping them here spares
  // the callers a test.
  std::erase(parts, nullptr);
  return parts;
}

void VEXKyDlgFastSpinner::SetShortHelp(const VEXUnicodeString& text) {
  for (VEXDialog* part : GetParts())
    part->SetShortHelp(text);
}

void VEXKyDlgFastSpinner::SetLongHelp(const VEXUnicodeString& text) {
  for (VEXDialog* part : GetParts())
    part->SetLongHelp(text);
}

void VEXKyDlgFastSpinner::SetMinMaxStep(double minimum, double maximum, double step) {
  if (minimum == maximum)
    return;
  // std::minmax returns references to the two parameters, which live until the call ends. Bounds
  // given as 10 and 2 are stored as 2 and 10.
  std::tie(_lowerBound, _upperBound) = std::minmax(minimum, maximum);
  _spinner->SetMinMaxStep(_lowerBound, _upperBound, step);
}

void VEXKyDlgFastSpinner::SetRange(float minimum, float maximum, int steps) {
  if (minimum == maximum)
    return;
  const auto [lower, upper] = std::minmax(minimum, maximum);
  _lowerBound = lower;
  _upperBound = upper;
  _spinner->SetRange(lower, upper, steps);
  // The old value may lie outside the new range, so the spinner starts again from the lower bound.
  _spinner->SetCurrentValue(lower, 0);
}

double VEXKyDlgFastSpinner::ReadValue() {
  return _spinnerStyle & InDoublePrecision ? _spinner->GetValue() : _spinner->GetCurrentValue();
}

void VEXKyDlgFastSpinner::WriteValue(double value) {
  if (_spinnerStyle & InDoublePrecision)
    _spinner->SetValue(value);
  else
    _spinner->SetCurrentValue(static_cast<float>(value));
}

void VEXKyDlgFastSpinner::Actions(VEXCommand* sender, VEXNotification*, void*) {
  const double value = ReadValue();
  // A float 0.1 reads back as about 0.1000000015, which is more than the double 0.1. Without
  // rounding the bound in the same way, a value resting on it would still seem to be above it, and
  // each press would tell the father of a change that did not happen.
  const auto read = [this](double bound) { // with the precision of the value
    return _spinnerStyle & InDoublePrecision ? bound : static_cast<float>(bound);
  };
  // With an upper bound of 10, a value of 6 doubles to 12 and is cut to 10. At 10 this test fails,
  // the later branches do not match either, and the function returns without telling anybody.
  // Halving works likewise: 3 with a lower bound of 2 gives 1.5 and is raised to 2.
  if (sender == _multiply && read(_upperBound) > value)
    WriteValue(std::min(_upperBound, value * Factor));
  else if (sender == _divide && value > read(_lowerBound))
    WriteValue(std::max(_lowerBound, value / Factor));
  else if (sender != _spinner)
    return;
  // Reached when a button changed the value or when the spinner itself was worked, which has
  // already changed it.
  SendNotification(GetFather(), GetModifyNotification());
}
