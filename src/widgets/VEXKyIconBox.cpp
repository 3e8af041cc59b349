/*
 * Shows icons as check buttons, of which Show turns at most one on, and tells the father which.
 * SetNumberOfButtons and SetResources just store counts and names; Build then ends, keeps or makes
 * the buttons, so it must come after both. A click reaches ButtonCB, which goes through
 * SetSelectedButton or straight to Show and Tell. Show is where _selected changes and the buttons
 * and the palette are brought in line with it.
 */
#include "VEXKyIconBox.h"

#include <algorithm>

#include "VEXDlgCheckButton.h"
#include "VEXDlgIconBox.h"

VEXKyIconBox::VEXKyIconBox(VEXDialog* parent, const VEXString& name, std::uint64_t style,
                           unsigned char firstGroupDeselectable, unsigned char iconBoxDeselectable)
    : VEXClass(parent, name, style), _firstGroupDeselectable(firstGroupDeselectable != 0),
      _iconBoxDeselectable(iconBoxDeselectable != 0) {
  SetDefaultOrientation(Horizontal);
}

void VEXKyIconBox::SetNumberOfButtons(short firstCount, short boxCount) {
  _firstCount = std::max<short>(firstCount, 0);
  _boxCount = std::max<short>(boxCount, 0);
}

void VEXKyIconBox::SetResources(const VEXListValVEXString& iconNames, unsigned char rebuild) {
  _iconNames = iconNames;
  _rebuild = rebuild != 0;
}

HRESULT VEXKyIconBox::Build() {
  const int count = _firstCount + _boxCount;
  if (count == 0)
    return E_FAIL;
  // The former buttons go before the resize, which could otherwise drop pointers to live widgets;
  // a kept button lies below _firstCount and so within the new size.
  EndFormerButtons();
  _buttons.resize(static_cast<std::size_t>(count));
  // A position without an icon name gets no button: 3 + 4 positions with 5 names fill 0 to 4 and
  // leave 5 and 6 null.
  const int named = std::min(count, _iconNames.Size());
  MakeButtons(0, std::min<int>(_firstCount, named));
  if (_boxCount > 0 && (!_iconBox || !_rebuild)) { // after them, where it then stands
    if (!_iconBox)
      _iconBox = new VEXDlgIconBox(this, "IconBox", 0x880000);
    Place(_iconBox, _firstCount);
  }
  MakeButtons(_firstCount, named);
  Show(_selected < 0 || GetButton(_selected, 0) ? _selected : static_cast<short>(0));
  return _iconNames.Size() > 0 ? S_OK : E_FAIL;
}

/// With rebuild, the first group stays.
void VEXKyIconBox::EndFormerButtons() {
  for (std::size_t i = 0; i < _buttons.size(); ++i) {
    // A former palette button isn't kept when the first group grows over its position: going from
    // 3 + 4 to 5 + 2, positions 3 and 4 are made anew in the frame.
    const bool stays = _rebuild && i < static_cast<std::size_t>(_firstCount);
    if (_buttons[i] && !(stays && _buttons[i]->GetParent() == this))
      std::exchange(_buttons[i], nullptr)->RequestDelayedDestruction();
  }
}

void VEXKyIconBox::MakeButtons(int from, int to) {
  for (int position = from; position < to; ++position)
    if (!_buttons[static_cast<std::size_t>(position)])
      MakeButton(position);
}

void VEXKyIconBox::MakeButton(int position) {
  VEXDialog* parent = position < _firstCount ? static_cast<VEXDialog*>(this) : _iconBox;
  auto* button = new VEXDlgCheckButton(parent, _iconNames[position + 1]);
  _buttons[static_cast<std::size_t>(position)] = button;
  AddAnalyseNotificationCB(button, button->GetChkBModifyNotification(), &VEXKyIconBox::ButtonCB,
                           VEXDataOfInt(position));
  if (position < _firstCount)
    Place(button, position);
}

void VEXKyIconBox::Place(VEXDialog* widget, int row) {
  if (!(GetStyle() & 1))
    return;
  widget->SetGridConstraints(row, 0, 1, 1, 126);
  SetGridColumnResizable(row);
}

/// -1: none.
void VEXKyIconBox::Show(short selected) {
  _selected = selected;
  for (std::size_t i = 0; i < _buttons.size(); ++i)
    if (_buttons[i])
      _buttons[i]->SetState(static_cast<int>(i) == selected ? VEXDlgCheck : VEXDlgUncheck, 0);
  if (_iconBox && selected >= _firstCount)
    _iconBox->SetSelect(selected - _firstCount, 0);
}

VEXDlgCheckButton* VEXKyIconBox::GetButton(short a, short b) const {
  const int position = a + b;
  // The counts may already be new while _buttons is still from the last Build, so both are
  // checked.
  const bool exists = position >= 0 && position < _firstCount + _boxCount;
  return exists && static_cast<std::size_t>(position) < _buttons.size() ? _buttons[static_cast<std::size_t>(position)]
                                                                        : nullptr;
}

VEXDlgCheckButton* VEXKyIconBox::FindSensitive(short position) const {
  VEXDlgCheckButton* button = GetButton(position, 0);
  return button && button->GetSensitivity() == VEXDlgEnable ? button : nullptr;
}

HRESULT VEXKyIconBox::SetSelectedButton(short position, unsigned char notify) {
  // A position out of range means none. Taking the choice away needs a selected button that is
  // enabled, so it fails when nothing is selected.
  const bool isNone = position < 0 || position >= _firstCount + _boxCount;
  if (isNone && !_firstGroupDeselectable && !_iconBoxDeselectable)
    return E_FAIL;
  if (!FindSensitive(isNone ? _selected : position))
    return E_FAIL;
  Show(isNone ? static_cast<short>(-1) : position);
  if (notify)
    Tell();
  return S_OK;
}

void VEXKyIconBox::Tell() {
  GetModifyNotification()->SetValue(_selected);
  SendNotification(GetFather(), GetModifyNotification());
}

void VEXKyIconBox::DisableButtons(const VEXRawCollint& positions) {
  // The range is tested before the cast, as 65536 would turn into 0 in a 16-bit short and disable
  // the wrong button.
  for (const int position : positions)
    if (position >= 0 && position < _firstCount + _boxCount)
      if (VEXDlgCheckButton* button = GetButton(static_cast<short>(position), 0))
        button->SetSensitivity(VEXDlgDisable);
}

/// A hand has turned the button at this position on or off.
void VEXKyIconBox::ButtonCB(VEXCommand* sender, VEXNotification*, void* data) {
  const auto position = static_cast<short>(VEXIntOfData(data));
  auto* button = dynamic_cast<VEXDlgCheckButton*>(sender);
  if (!button)
    return;
  const bool isInBox = position >= _firstCount;
  if (button->GetState() == VEXDlgCheck)
    SetSelectedButton(position, 1);
  else if (isInBox ? _iconBoxDeselectable : _firstGroupDeselectable) {
    Show(-1);
    Tell();
  } else if (isInBox) { // the palette goes on to its next icon
    // After the last icon comes the first: with 3 + 4 buttons, 4 leads to 5 and 6 back to 3. If
    // the next one is disabled, the clicked button is turned on again without telling the father.
    const int next = position + 1 < _firstCount + _boxCount ? position + 1 : _firstCount;
    if (FAILED(SetSelectedButton(static_cast<short>(next), 1)))
      SetSelectedButton(position, 0);
  } else
    button->SetState(VEXDlgCheck, 0);
}
