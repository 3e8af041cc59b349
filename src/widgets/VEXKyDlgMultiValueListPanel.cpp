/*
 * Lets people type lengths into an editor, correct them in a spinner and remove them with two
 * buttons. _values holds the numbers and _list shows them as text; line n of one belongs to
 * element n of the other, so each change must be made in both. Selecting a line loads its number
 * into the spinner, which writes its changes back to that line. Additions, changes and removals
 * are told to the father after both have been updated.
 */
#include "VEXKyDlgMultiValueListPanel.h"

#include <cmath>

#include "VEXDlgEditor.h"
#include "VEXDlgFrame.h"
#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgSelectorList.h"
#include "VEXDlgSpinner.h"
#include "VEXKyUnitServices.h"

namespace {

/// A value with the symbol of the current length unit, if there is one.
VEXUnicodeString WriteLine(double value, const char* format) {
  VEXUnicodeString line, symbol;
  line.BuildFromNum(value, format);
  GetCurrentLengthUnit(symbol);
  return line + symbol;
}

constexpr const char* Typed = "%.7g"; // tells neighbouring lengths apart and keeps them short
constexpr int RemoveOne = 1, RemoveAll = 2;
constexpr double farthest = 100000; // that is typed at once; what lies beyond is edited where it is

} // namespace

VEXKyDlgMultiValueListPanel::VEXKyDlgMultiValueListPanel(VEXDialog* parent, const VEXString& name)
    : VEXDlgDialog(parent, name, 0x11041000) {
  SetDefaultButton(0);
  auto* frame = new VEXDlgFrame(this, "MainFrame", 0xC0001);
  Attach4Sides(frame);
  frame->SetGridColumnResizable(0);
  frame->SetGridColumnResizable(1);

  (new VEXDlgLabel(frame, "LableInputValue", 0x100000))->SetGridConstraints(0, 0, 2, 1, 16);
  _input = new VEXDlgEditor(frame, "InputValue", 0x400000);
  _input->SetGridConstraints(1, 0, 2, 1, 30);
  _input->SetPrecision(4, 1);

  (new VEXDlgLabel(frame, "LableEditValue", 0x100000))->SetGridConstraints(2, 0, 2, 1, 16);
  _edited = new VEXDlgSpinner(frame, "SpinEditValue", 0x60000);
  _edited->SetGridConstraints(3, 0, 2, 1, 30);
  // Stays disabled until a line is selected, as there is nothing to edit before.
  _edited->SetSensitivity(VEXDlgDisable);
  _edited->SetMinMaxStep(-farthest, farthest, 0.01, 1);
  _edited->SetPrecision(5, 1);

  _list = new VEXDlgSelectorList(frame, "ValueList");
  _list->SetGridConstraints(4, 0, 2, 1, 30);
  _list->SetVisibleTextHeight(10);
  _list->SetVisibleTextWidth(14);
  _remove = new VEXDlgPushButton(frame, "PBRemove");
  _remove->SetGridConstraints(5, 0, 1, 1, 30);
  _removeAll = new VEXDlgPushButton(frame, "PBRemoveAll");
  _removeAll->SetGridConstraints(5, 1, 1, 1, 30);
  AddNotifications();
}

void VEXKyDlgMultiValueListPanel::AddNotifications() {
  using Panel = VEXKyDlgMultiValueListPanel;
  AddAnalyseNotificationCB(_input, _input->GetEditorFocusInNotification(), &Panel::CBFocusIn);
  AddAnalyseNotificationCB(_input, _input->GetEditorModifyNotification(), &Panel::CBValueAdded);
  AddAnalyseNotificationCB(_list, _list->GetListSelectNotification(), &Panel::CBListElementSelected);
  AddAnalyseNotificationCB(_edited, _edited->GetSpinnerModifyNotification(), &Panel::CBValueModified);
  // Both buttons share one callback and are told apart by the number passed as data.
  AddAnalyseNotificationCB(_remove, _remove->GetPushBActivateNotification(), &Panel::CBRemovePressed,
                           VEXDataOfInt(RemoveOne));
  AddAnalyseNotificationCB(_removeAll, _removeAll->GetPushBActivateNotification(), &Panel::CBRemovePressed,
                           VEXDataOfInt(RemoveAll));
}

const char* VEXKyDlgMultiValueListPanel::GetResourceFilename(int level) const {
  return level > 0 ? VEXDlgDialog::GetResourceFilename(level - 1) : "VEXKyDlgMultiValueListPanel";
}

VEXNotification* VEXKyDlgMultiValueListPanel::GetValueAddedNotification() {
  // The editor's own notification serves for the panel too; CBValueAdded forwards it once the
  // value is stored.
  return _input->GetEditorModifyNotification();
}

VEXNotification* VEXKyDlgMultiValueListPanel::GetValueModifiedNotification() {
  return _edited->GetSpinnerModifyNotification();
}

HRESULT VEXKyDlgMultiValueListPanel::GetValues(VEXRawColldouble& values) const {
  // Values are appended, so whatever the caller's collection already holds stays in front.
  for (const double value : _values)
    values.Append(value);
  return S_OK;
}

HRESULT VEXKyDlgMultiValueListPanel::SetValues(const VEXRawColldouble& values) {
  // The line being edited is about to vanish, so the spinner must let go of it first.
  ResetSpinner();
  _list->ClearLine();
  _values.assign(values.begin(), values.end());
  for (const double value : values)
    _list->SetLine(WriteLine(value, "%.3f"), -1, 64);
  // An empty collection does clear the panel but is answered with E_FAIL.
  return values.Size() > 0 ? S_OK : E_FAIL;
}

void VEXKyDlgMultiValueListPanel::ResetSpinner() {
  _edited->SetValue(0, 0);
  _edited->SetSensitivity(VEXDlgDisable);
}

void VEXKyDlgMultiValueListPanel::CBFocusIn(VEXCommand*, VEXNotification*, void*) {
  // Starting to type ends the editing of a line. With the selection gone, CBValueModified has no
  // line to write to.
  ResetSpinner();
  _list->ClearSelect();
}

/// A text without a number adds nothing and stays to be corrected.
void VEXKyDlgMultiValueListPanel::CBValueAdded(VEXCommand*, VEXNotification* notification, void*) {
  double value = 0;
  if (!_input->GetText().ConvertToNum(value))
    return;
  // The field is emptied and keeps the focus, so the next value can be typed at once, even if this
  // one turns out to be a repeat.
  _input->ClearLine();
  SetFocusOn(_input);
  const VEXUnicodeString text = WriteLine(value, Typed);
  // Repeats are found by their text with seven significant digits: 1.00000001 and 1 are both
  // written as 1, so the second is dropped and the father hears nothing.
  for (int line = 0; line < _list->GetLineCount(); ++line)
    if (_list->GetLine(line) == text)
      return;
  _list->SetLine(text, -1, 64);
  _values.push_back(value);
  SendNotification(GetFather(), notification);
}

void VEXKyDlgMultiValueListPanel::CBListElementSelected(VEXCommand*, VEXNotification*, void*) {
  // With several lines selected each is loaded in turn, which leaves the last in the spinner;
  // CBValueModified relies on that when it takes the last selected line.
  for (const int line : _list->GetSelect()) // the last one stays
    Edit(_values[static_cast<std::size_t>(line)]);
}

void VEXKyDlgMultiValueListPanel::Edit(double value) {
  // A value must fit the limits of the spinner: 250000 widens them to 2500000 on each side, while
  // 50 leaves them at 100000.
  const double range = std::max(farthest, 10 * std::abs(value));
  _edited->SetMinMaxStep(-range, range, 0.01, 0);
  _edited->SetValue(value, 0);
  _edited->SetSensitivity(VEXDlgEnable);
}

void VEXKyDlgMultiValueListPanel::CBValueModified(VEXCommand*, VEXNotification* notification, void*) {
  // A change of the spinner with no line selected belongs to no value and is ignored.
  if (_list->GetSelect().empty())
    return;
  const int line = _list->GetSelect().back(); // the one shown
  _values[static_cast<std::size_t>(line)] = _edited->GetValue();
  _list->SetLine(WriteLine(_edited->GetValue(), Typed), line, 128);
  // Selects the rewritten line again, because the next change of the spinner finds its line
  // through the selection.
  _list->SetSelect(line);
  SendNotification(GetFather(), notification);
}

void VEXKyDlgMultiValueListPanel::CBRemovePressed(VEXCommand*, VEXNotification*, void* which) {
  if (VEXIntOfData(which) == RemoveAll) {
    _list->ClearLine();
    _values.clear();
  } else if (VEXIntOfData(which) == RemoveOne && !_list->GetSelect().empty()) {
    // Only the first selected line goes. Its number is read before the removal and used for both
    // containers, which keeps them in step.
    const int line = _list->GetSelect().front();
    _list->RemoveLine(line);
    _values.erase(_values.begin() + line);
  }
  ResetSpinner();
  // Sent even if nothing was selected, so the father should read the values again rather than
  // assume that one is gone.
  SendNotification(GetFather(), GetValueRemovedNotification());
}
