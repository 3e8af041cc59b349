/*
 * Shows one text out of a list at a point of the part and steps through the list on a click.
 * Changes of items, texts, backgrounds or choice end in SetPosition, which brings the choice into
 * range, has PutText fill the rep, builds the handle the first time and places it. The
 * notifications of the handle come back as callbacks that move the choice and tell the father. A
 * click also leaves _isAccepted set, which AnalyseNotification turns into Accept() and
 * InitializeAcquisition clears.
 */
#include "VEXKy3DTextOption.h"

#include <algorithm>

#include "VEXCompanion.h"
#include "VEXMouseEvent.h"
#include "VEXPalette.h"

int VEXKy3DTextOption::_Counter = 0;

VEXKy3DTextOption::VEXKy3DTextOption(VEXCommand* father, const VEXMathPoint& position, int count,
                                     const VEXUnicodeString* texts, unsigned char refresh,
                                     unsigned char reactToActivation, unsigned char withLeader, VEXAnchorPoint anchor,
                                     int contextMenu, unsigned char checkItems)
    : VEXClass(father, VEXString("VEXKy3DTextOption") + VEXString(_Counter++), 0), _anchor(anchor),
      _reactsToActivation(reactToActivation != 0), _hasContextMenu(contextMenu != 0), _hasCheckItems(checkItems != 0),
      _withLeader(withLeader), _position(position) {
  if (_hasCheckItems)
    _context = VEXVar<VEXKy3DTextOptionContext>::Take(new VEXKy3DTextOptionContext);
  SetTextItems(count, texts, refresh);
}

VEXKy3DTextOption::~VEXKy3DTextOption() { CleanDependencies(); }

// Also run by the destructor, so possibly twice: the null _bag then keeps Destroy from being
// called again. Clean drops the interactive set, after which SetPosition does nothing.
HRESULT VEXKy3DTextOption::CleanDependencies() {
  _handle.End();
  if (_bag)
    _bag->Destroy(); // and its text
  _text = nullptr;
  _bag = nullptr;
  Clean();
  return S_OK;
}

// Items

void VEXKy3DTextOption::SetTextItems(int count, const VEXUnicodeString* texts, unsigned char refresh) {
  if (count > 0 && !texts)
    return;
  count = std::max(count, 0);
  // Backgrounds go by index and outlive a change of texts only if the count stays the same.
  if (count != GetCount())
    _backgrounds.clear();
  _items.clear();
  for (int i = 0; i < count; ++i)
    _items.push_back({texts[i]});
  // The range opens to the whole list. With choice 4 and three new items, _maxIndex is 2 and the
  // choice becomes 2; with none, _maxIndex is -1 and the inner max keeps the bounds of clamp in
  // order.
  _minIndex = 0, _maxIndex = count - 1;
  _currentItem = std::clamp(_currentItem, 0, std::max(_maxIndex, 0));
  if (count)
    return SetPosition(_position, refresh);
  if (_text)
    _text->SetText("");
  if (refresh)
    _handle.Update();
}

void VEXKy3DTextOption::SetShortText(int count, const VEXUnicodeString* texts, unsigned char refresh) {
  if (count != GetCount() || count < 1 || !texts)
    return;
  _shortTexts.assign(texts, texts + count);
  // All states go back to 1, so a state from SetItemState has to be set again after this.
  for (Item& item : _items)
    item.state = 1;
  SetPosition(_position, refresh);
}

void VEXKy3DTextOption::SetBackground(int count, const int* values, unsigned char refresh) {
  if (!values || (count && count != GetCount()))
    return;
  // A count of 0 passes the test above too, and as many values as there are items are read in any
  // case.
  _backgrounds.assign(values, values + GetCount());
  SetPosition(_position, refresh);
}

void VEXKy3DTextOption::SetItemSelected(int index, unsigned char refresh) {
  if (GetCount() < 2)
    return;
  _currentItem = std::clamp(index, 0, GetCount() - 1);
  SetPosition(_position, refresh);
}

// Nothing is redrawn, since the state is read only when the menu is filled.
void VEXKy3DTextOption::SetItemState(int index, int state) {
  if (index >= 0 && index < GetCount())
    _items[static_cast<std::size_t>(index)].state = state;
}

void VEXKy3DTextOption::SetMinMaxIndex(int min, int max) {
  // The upper end comes first because the lower is measured against it. Of five items, (1, 3)
  // stays 1 to 3, (-1, -1) gives 0 to 4 and (4, 2) gives 0 to 2.
  _maxIndex = max >= 0 && max < GetCount() ? max : GetCount() - 1;
  _minIndex = min < 0 || min > _maxIndex ? 0 : min;
}

void VEXKy3DTextOption::SetBreakOptions(int mode, VEXRawCollint& checkedItems) {
  _breakMode = mode;
  _checkedItems = checkedItems;
}

// The text in the view

VEXUnicodeString VEXKy3DTextOption::GetShownText() const {
  // Needs a valid _currentItem and at least one item, which SetPosition sees to before PutText.
  const auto current = static_cast<std::size_t>(_currentItem);
  return current < _shortTexts.size() ? _shortTexts[current] : _items[current].text;
}

void VEXKy3DTextOption::SetPosition(const VEXMathPoint& position, unsigned char refresh) {
  if (!_InteractiveSet || _items.empty())
    return;
  _position = position;
  _currentItem = std::clamp(_currentItem, 0, GetCount() - 1); // a menu may be older than the items
  PutText();
  if (!_handle.Get())
    BuildHandle();
  VEXMathAxis axis;
  axis.SetOrigin(position);
  _handle.Get()->SetPosition(axis, 1);
  ManageDashboard(0);
  if (refresh == 1)
    _handle.Update();
}

/// The text stands at the origin of the handle, which carries it.
void VEXKy3DTextOption::PutText() {
  const int background = _backgrounds.empty() ? 1 : _backgrounds[static_cast<std::size_t>(_currentItem)];
  if (!_bag)
    _bag = new VEX3DBagRep;
  // A rep that exists is only modified; attributes, colour and bag are set up once, at its
  // creation.
  if (_text) {
    _text->Modify({}, GetShownText(), _anchor, &_shiftDirection, _shift, background, _withLeader);
  } else {
    _text =
        new VEXKy3DAnnotationTextRep({}, GetShownText(), _anchor, &_shiftDirection, _shift, background, _withLeader);
    VEXGraphicAttributeSet attributes;
    attributes.RaisePriority(11);
    _text->SetGraphicAttributeSet(attributes);
    _text->SetInheritanceMode(VEXRep::Priority);
    SetColor(VEXPalette::Words);
    _bag->AddChild(_text);
  }
  Show(_isVisible);
}

void VEXKy3DTextOption::BuildHandle() {
  _handle.SetInteractiveSet(_InteractiveSet);
  VEXKy3DVisuHandle* handle = _handle.Make(this, "_Handle", _bag);
  using Tag = VEXKy3DTextOption;
  // Without this subscription a click does not step, while the menu and the highlight still work.
  if (_reactsToActivation)
    AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXActivate(), &Tag::Activation);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXContext(), &Tag::ContextualMenu);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEndContext(), &Tag::CallbackEndPreactivate);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEndPreactivate(), &Tag::CallbackEndPreactivate);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXPreactivate(), &Tag::CallbackPreactivate);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEdit(), &Tag::CallbackEdit);
  _handle.Show();
}

void VEXKy3DTextOption::SetShiftDirection(VEXMathDirection& direction, int shift) {
  _shiftDirection = direction;
  _shift = shift;
  if (!_text)
    return;
  _text->SetShiftDatas(direction, shift);
  _text->TellChange();
}

void VEXKy3DTextOption::SetColor(unsigned color) {
  _color = color;
  if (!_text)
    return;
  _text->SetColor(color);
  _text->TellChange();
}

// Shown or not

void VEXKy3DTextOption::Show(bool visible) {
  // Kept even before there is a bag; PutText applies it later. The modes of the rep mean hidden,
  // hence the negation.
  _isVisible = visible;
  if (!_bag)
    return;
  _bag->SetShowFreeMode(!visible);
  _bag->SetShowMode(!visible);
}

void VEXKy3DTextOption::SetVisibility(int visible, unsigned char refresh) {
  Show(visible != 0);
  if (refresh)
    _handle.Update();
}

// A failed GetShowMode counts as shown. Enable, Disable and ManageDashboard ask this first, so
// that a component hidden through SetShowMode is not brought back by them.
bool VEXKy3DTextOption::IsShownAsAWhole() const {
  unsigned char mode = 1;
  return FAILED(GetShowMode(mode)) || mode == 1;
}

HRESULT VEXKy3DTextOption::Enable(VEXCommand* from, VEXNotification* notification) {
  const HRESULT result = VEXKyBaseComponent::Enable(from, notification);
  if (IsShownAsAWhole())
    SetVisibility(1, 1);
  return result;
}

HRESULT VEXKy3DTextOption::Disable(VEXCommand* from, VEXNotification* notification) {
  if (IsShownAsAWhole())
    SetVisibility(0, 1);
  return VEXKyBaseComponent::Disable(from, notification);
}

HRESULT VEXKy3DTextOption::SetShowMode(unsigned char mode) {
  if (IsEnabled())
    SetVisibility(mode, 1);
  return VEXKyBaseComponent::SetShowMode(mode);
}

HRESULT VEXKy3DTextOption::SetShowMode(unsigned char mode, int kinds, unsigned char, unsigned char force) {
  int followed = 0;
  GetDashboardReaction(followed);
  // Kinds are bits: with 4 followed, kinds 6 is meant and kinds 2 is not, unless forced. The base
  // class hears of the kinds either way, of the mode as a whole only if it is meant; otherwise the
  // caller gets E_FAIL.
  const bool isMeant = force == 1 || followed & kinds;
  if (isMeant && IsEnabled())
    SetVisibility(mode, 1);
  VEXKyBaseComponent::SetShowMode(mode, kinds, 0, 0);
  return isMeant ? VEXKyBaseComponent::SetShowMode(mode) : E_FAIL;
}

void VEXKy3DTextOption::ManageDashboard(unsigned char now) {
  if (!IsShownAsAWhole() || !IsEnabled() || !(now || _DashboardEvent & ShowEvents))
    return;
  if (unsigned char visible = 0; SUCCEEDED(GetVisibilityStatus(visible)))
    SetVisibility(visible, 1);
}

// As an agent

VEXNotifPropagationMode VEXKy3DTextOption::AnalyseNotification(VEXCommand*, VEXNotification*) {
  if (!_isAccepted)
    return VEXNotifTransmit;
  Accept();
  return VEXNotifDontTransmit;
}

void VEXKy3DTextOption::InitializeAcquisition() {
  _isAccepted = false;
  VEXKyBaseComponent::InitializeAcquisition();
}

// The mouse

void VEXKy3DTextOption::Activation(VEXCommand* handle, VEXNotification* notification, void*) {
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(handle, notification);
  const unsigned keys = mouse ? mouse->GetModifier() : 0;
  _isShiftOn = keys & VEXShift;
  _isControlOn = keys & VEXControl;
  // With a range of 1 to 3, a click at 3 gives 4 and wraps to 1, and Shift at 1 gives 0 and wraps
  // to 3.
  _currentItem += _isShiftOn ? -1 : 1;
  if (_currentItem < _minIndex)
    _currentItem = _maxIndex;
  if (_currentItem > _maxIndex)
    _currentItem = _minIndex;
  SetItemSelected(_currentItem, 1);
  _isAccepted = true;
  SendNotification(GetFather(), _modified);
  SendNotification(GetFather(), _selected);
}

void VEXKy3DTextOption::CallbackPreactivate(VEXCommand*, VEXNotification*, void*) {
  // Set on the rep and not through SetColor, so that _color still holds the colour to go back to.
  if (_text)
    _text->SetColor(VEXPalette::Highlight);
  _handle.Update();
  SendNotification(GetFather(), _preactivated);
}

void VEXKy3DTextOption::CallbackEndPreactivate(VEXCommand*, VEXNotification*, void*) {
  if (_text)
    _text->SetColor(_color);
  _handle.Update();
}

void VEXKy3DTextOption::CallbackEdit(VEXCommand*, VEXNotification* notification, void*) {
  SendNotification(GetFather(), notification);
}
