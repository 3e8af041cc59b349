/*
 * Builds one widget per name in the style given and gives access to them by item number. The
 * constructor adds the items first and then calls the SetParams that fits the style, as the
 * settings go to widgets that already exist. A change by hand arrives in Actions, which notes the
 * item in _lastItem and sends the style's notification to the father, who can then ask for the
 * item and its value. FindItem and ForEach check the type by dynamic_cast, so a widget of another
 * kind is passed over.
 */
#include "VEXKyOptionsFrame.h"

#include "VEXDlgCheckButton.h"
#include "VEXDlgEditor.h"
#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgRadioButton.h"
#include "VEXKyDlgSpinner.h"

namespace {

template <class T> VEXList<T> Ones(int count) {
  VEXList<T> ones;
  for (int i = 0; i < count; ++i)
    ones.Append(1);
  return ones;
}

/// The event that tells of a change by a hand.
VEXNotification* GetModification(VEXDialog* widget) {
  if (auto* push = dynamic_cast<VEXDlgPushButton*>(widget))
    return push->GetPushBActivateNotification();
  if (auto* radio = dynamic_cast<VEXDlgRadioButton*>(widget))
    return radio->GetRadBModifyNotification();
  if (auto* check = dynamic_cast<VEXDlgCheckButton*>(widget))
    return check->GetChkBModifyNotification();
  if (auto* editor = dynamic_cast<VEXDlgEditor*>(widget))
    return editor->GetEditorModifyNotification();
  // The cast to a reference throws std::bad_cast for a widget of another kind, so a new style with
  // a new widget needs its own branch above.
  return dynamic_cast<VEXDlgSpinner&>(*widget).GetSpinnerModifyNotification();
}

// Spinners in the user's units keep a range of their own.
void SetRange(VEXDlgSpinner* spinner, double minimum, double maximum, double step) {
  if (auto* inUnits = dynamic_cast<VEXKyDlgSpinner*>(spinner))
    inUnits->SetMinMaxStep(minimum, maximum, step);
  else
    spinner->SetMinMaxStep(minimum, maximum, step, 1);
}

void SetStep(VEXDlgSpinner* spinner, double step) {
  // SetRange takes the limits and the step together, so the present limits are read first and
  // written back with the new step.
  double minimum = 0, maximum = 0, old = 0;
  if (const auto* inUnits = dynamic_cast<const VEXKyDlgSpinner*>(spinner))
    inUnits->GetMinMaxStep(minimum, maximum, old);
  else
    spinner->GetMinMaxStep(minimum, maximum, old);
  SetRange(spinner, minimum, maximum, step);
}

} // namespace

VEXKyOptionsFrame::VEXKyOptionsFrame(VEXDialog* parent, const VEXString& name, const VEXListValVEXString& items,
                                     VEXKyOptionsFrameStyle style, Orientation orientation, std::uint64_t frameStyle)
    : VEXDlgFrame(parent, name, frameStyle), _style(style) {
  SetDefaultOrientation(orientation);
  for (const VEXString& item : items)
    AddItem(item);
  const auto count = static_cast<int>(_children.size());
  const VEXRawCollint ones = Ones<int>(count);
  const VEXRawColldouble realOnes = Ones<double>(count);
  if (style == OptionsRadioButtons)
    SetParams(1);
  else if (style == OptionsEditors)
    SetParams(_width, 5);
  else if (style == OptionsIntSpinners)
    SetParams(_width, 1, 10, &ones);
  else
    SetParams(_width, nullptr, _realMinimum, _realMaximum, _realStep, &realOnes);
}

/// Null for a style that there isn't.
VEXDialog* VEXKyOptionsFrame::MakeWidget(const VEXString& name) {
  // The styles are single values and not flags to combine: 1 | 2 is 3, which matches no case and
  // gives null.
  switch (_style) {
  case OptionsPushButtons:
    return new VEXDlgPushButton(this, name);
  case OptionsRadioButtons:
    return new VEXDlgRadioButton(this, name);
  case OptionsCheckButtons:
    return new VEXDlgCheckButton(this, name);
  case OptionsEditors:
    return new VEXDlgEditor(this, name + "Editor");
  case OptionsRealSpinners:
    return new VEXKyDlgSpinner(this, name + "RSpinner", 0, NoUnit);
  case OptionsIntSpinners:
    return new VEXDlgSpinner(this, name + "ISpinner", 0x40000);
  case OptionsLengthSpinners:
    return new VEXKyDlgSpinner(this, name + "RSpinner", 0, LengthUnit);
  case OptionsAngleSpinners:
    return new VEXKyDlgSpinner(this, name + "RSpinner", 0, AngleUnit);
  }
  return nullptr;
}

/// Buttons stand below each other, fields in rows behind their labels.
void VEXKyOptionsFrame::AddItem(const VEXString& name) {
  VEXDialog* widget = MakeWidget(name);
  if (!widget)
    return;
  const auto item = static_cast<int>(_children.size()) + 1;
  // The styles from 8 up are fields that need a label, so the order of the enum's values matters
  // here.
  if (_style >= OptionsEditors) {
    auto* label = new VEXDlgLabel(this, name + "Label");
    SetHorizontalAttachment(item, 1, {label, widget});
    SetVerticalAttachment(0, 1, {label});
    SetVerticalAttachment(1, 1, {widget});
  }
  // Labels and the step frame are children of this frame, too, so an item's number can differ from
  // its child number, and the latter is kept.
  _children.push_back(GetChildNumber(widget));
  AddAnalyseNotificationCB(widget, GetModification(widget), &VEXKyOptionsFrame::Actions, VEXDataOfInt(item));
}

template <class W> W* VEXKyOptionsFrame::FindItem(int item) const {
  // Items count from 1 and the vector from 0: item 3 is _children[2]. With VEXDialog as W, the
  // kind of widget doesn't matter.
  const bool exists = item >= 1 && item <= static_cast<int>(_children.size());
  return exists ? dynamic_cast<W*>(GetChild(_children[static_cast<std::size_t>(item) - 1])) : nullptr;
}

/// Calls a function with each item of the kind and its number.
template <class W, class F> void VEXKyOptionsFrame::ForEach(F act) const {
  for (int item = 1; item <= static_cast<int>(_children.size()); ++item)
    if (W* widget = FindItem<W>(item))
      act(widget, item);
}

void VEXKyOptionsFrame::Actions(VEXCommand*, VEXNotification*, void* data) {
  // _lastItem is set before sending, so that the father reads the new item in its callback. A
  // radio button that was the last item already sends nothing: after 2, another event of 2 stops
  // here and one of 3 goes on.
  const int previous = std::exchange(_lastItem, VEXIntOfData(data));
  if (_style == OptionsRadioButtons && _lastItem == previous)
    return;
  SendNotification(GetFather(), _style == OptionsPushButtons || _style == OptionsRadioButtons
                                    ? GetStLMPushedNotification()
                                : _style == OptionsCheckButtons ? GetStCheckedNotification()
                                : _style == OptionsEditors      ? GetStEditedNotification()
                                                                : GetStSpinnedNotification());
}

unsigned long VEXKyOptionsFrame::GetCheckButtonState(int item) const {
  const auto* button = FindItem<VEXDlgCheckButton>(item);
  return button ? button->GetState() : VEXDlgUncheck;
}

void VEXKyOptionsFrame::SetCheckButtonState(int item, unsigned long state, int notify) {
  if (auto* button = FindItem<VEXDlgCheckButton>(item))
    button->SetState(state, notify);
}

double VEXKyOptionsFrame::GetEditorValue(int item) const {
  const auto* editor = FindItem<VEXDlgEditor>(item);
  return editor ? editor->GetValue() : 0;
}

void VEXKyOptionsFrame::SetEditorValue(int item, double value, int notify) {
  if (auto* editor = FindItem<VEXDlgEditor>(item))
    editor->SetValue(value, notify);
}

double VEXKyOptionsFrame::GetSpinnerRValue(int item) const {
  // The unit spinner is tried first, since it would be found as a VEXDlgSpinner, too, and then be
  // read through the plain one's methods.
  if (auto* inUnits = FindItem<VEXKyDlgSpinner>(item))
    return inUnits->GetValue();
  const auto* spinner = FindItem<VEXDlgSpinner>(item);
  return spinner ? spinner->GetValue() : 0;
}

int VEXKyOptionsFrame::GetSpinnerIValue(int item) const {
  // The detour by float rounds away tiny errors before the cut: 2.9999999999 becomes 3 and not 2,
  // while 2.7 still gives 2.
  return static_cast<int>(static_cast<float>(GetSpinnerRValue(item)));
}

void VEXKyOptionsFrame::SetSpinnerValue(int item, double value, int notify) {
  if (auto* inUnits = FindItem<VEXKyDlgSpinner>(item))
    inUnits->SetValue(value, notify);
  else if (auto* spinner = FindItem<VEXDlgSpinner>(item))
    spinner->SetValue(value, notify);
}

void VEXKyOptionsFrame::SetSpinnerValue(int item, int value, int notify) {
  // The cast picks the overload for double; without it this one would call itself without end.
  SetSpinnerValue(item, static_cast<double>(value), notify);
}

void VEXKyOptionsFrame::SetItemSensitivity(int item, int sensitivity) {
  if (auto* widget = FindItem<VEXDialog>(item))
    widget->SetSensitivity(static_cast<unsigned long>(sensitivity));
}

void VEXKyOptionsFrame::SetParams(int item) {
  if (auto* radio = FindItem<VEXDlgRadioButton>(item))
    radio->SetState(VEXDlgCheck, 0);
  // Kept in step with the button that is on, since Actions drops an event of the radio button that
  // is already the last item.
  if (FindItem<VEXDialog>(item))
    _lastItem = item;
}

void VEXKyOptionsFrame::SetParams(int width, int maximumCharacters) {
  _width = width;
  ForEach<VEXDlgEditor>([=](VEXDlgEditor* editor, int) {
    editor->SetVisibleTextWidth(width);
    editor->SetMaxTextLength(maximumCharacters);
  });
}

void VEXKyOptionsFrame::SetParams(int width, int minimum, int maximum, const VEXRawCollint* values) {
  _width = width;
  ForEach<VEXDlgSpinner>([&](VEXDlgSpinner* spinner, int item) {
    spinner->SetVisibleTextWidth(width);
    spinner->SetFormat("%2.0f");
    // The range goes in before the value, so that the value meets the new limits. The values are
    // read from 1 on, and there must be one for each item.
    SetRange(spinner, minimum, maximum, 1);
    if (values)
      SetSpinnerValue(item, (*values)[item], 0);
  });
}

void VEXKyOptionsFrame::SetParams(int width, const char* format, double minimum, double maximum, double step,
                                  const VEXRawColldouble* values) {
  _width = width;
  // Without a format the stored one is applied again, so a later call can change the range alone.
  if (format)
    _realFormat = format;
  _realMinimum = minimum;
  _realMaximum = maximum;
  _realStep = step;
  ForEach<VEXDlgSpinner>([&](VEXDlgSpinner* spinner, int item) {
    spinner->SetVisibleTextWidth(width);
    spinner->SetFormat(_realFormat.ConvertToChar());
    SetRange(spinner, minimum, maximum, step);
    if (values)
      SetSpinnerValue(item, (*values)[item], 0);
  });
}

void VEXKyOptionsFrame::AddStepSpinner(double increment, double initialStep) {
  if (_stepSpinner || (_style != OptionsRealSpinners && _style != OptionsIntSpinners))
    return;
  // The step spinner isn't entered in _children, so ForEach passes it over and a new step doesn't
  // alter its own.
  auto* frame = new VEXDlgFrame(this, "StepFrame");
  _stepSpinner = new VEXDlgSpinner(frame, "StepSpinner", 0x60000);
  AddAnalyseNotificationCB(_stepSpinner, _stepSpinner->GetSpinnerModifyNotification(),
                           &VEXKyOptionsFrame::ChangeSpinnersStep);
  _stepSpinner->SetVisibleTextWidth(_width);
  _stepSpinner->SetMinMaxStep(0, _realMaximum / 5, increment, 1);
  _stepSpinner->SetValue(initialStep, 0);
}

double VEXKyOptionsFrame::GetStepValue() const { return _stepSpinner ? _stepSpinner->GetValue() : _realStep; }

void VEXKyOptionsFrame::SetStepValue(double step) {
  if (!_stepSpinner)
    return;
  _stepSpinner->SetValue(step, 0);
  // The callback takes the step from the spinner and not from its arguments, which can therefore
  // be null.
  ChangeSpinnersStep(nullptr, nullptr, nullptr);
}

/// Ranges and values stay.
void VEXKyOptionsFrame::ChangeSpinnersStep(VEXCommand*, VEXNotification*, void*) {
  // _stepSpinner isn't null here: the callback is registered on it, and SetStepValue returns early
  // without it.
  _realStep = _stepSpinner->GetValue();
  ForEach<VEXDlgSpinner>([this](VEXDlgSpinner* spinner, int) { SetStep(spinner, _realStep); });
}
