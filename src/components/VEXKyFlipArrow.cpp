/*
 * Draws a reversible direction as two arrow representations in one bag, under one handle that
 * reports what the mouse does. All that describes the arrow is kept in _look, and Place and Paint
 * carry it over to the representations, so a copy needs only that structure and a new Build. The
 * index _look.shown decides which of the two plays the shown part; the other is hidden except for
 * a preview under the mouse. Clicks, edits and menu choices are passed on to the father as
 * notifications. After CleanDependencies the bag is null, and methods that draw check for that
 * first.
 */
#include "VEXKyFlipArrow.h"

#include "VEXDlgPushItem.h"
#include "VEXKyOpenedMenu.h"
#include "VEXLineType.h"
#include "VEXPalette.h"

int VEXKyFlipArrow::_Counter = 0;

VEXKyFlipArrow::VEXKyFlipArrow(VEXCommand* father, const VEXMathPointf& origin, const VEXMathDirectionf& direction,
                               const VEXGraphicAttributeSet& attributes, int length, int headLength, int baseLength,
                               short thickness, unsigned char previewOnHover, unsigned char highlightOnHover,
                               int priority, VEXMathDirectionf* otherDirection)
    : VEXClass(father) {
  _look.origin = origin;
  SetDirections(direction, otherDirection);
  _look.length = length, _look.headLength = headLength, _look.baseLength = baseLength;
  _look.previewsOnHover = previewOnHover, _look.highlightsOnHover = highlightOnHover;
  // Clamped before the cast, since a negative thickness such as -1 would turn into a huge unsigned
  // width.
  const auto width = static_cast<unsigned>(std::max<short>(thickness, 0));
  _look.shownAttributes = attributes;
  _look.shownAttributes.RaisePriority(priority);
  _look.otherAttributes.SetLineType(VEXLineType::Dashed);
  _look.otherAttributes.SetColor(VEXPalette::Red);
  for (VEXGraphicAttributeSet* each : {&_look.shownAttributes, &_look.otherAttributes}) {
    each->SetThickness(width);
    each->SetType(0);
  }
  // Comes last because Build reads the whole of _look to place and paint the arrows.
  Build();
}

// The copy gets the same father, but representations and a handle of its own. The index of the
// shown arrow is copied too, so a flipped arrow gives a flipped copy.
VEXKyFlipArrow::VEXKyFlipArrow(const VEXKyFlipArrow& other) : VEXClass(other.GetFather()), _look(other._look) {
  Build();
}

// Keeps its father, handle and representations and only redraws them with the other's look. Once
// cleaned, it takes over the values without drawing.
VEXKyFlipArrow& VEXKyFlipArrow::operator=(const VEXKyFlipArrow& other) {
  _look = other._look;
  if (!_bag)
    return *this;
  Place();
  Paint();
  ShowByMode();
  return *this;
}

VEXKyFlipArrow::~VEXKyFlipArrow() { CleanDependencies(); }

// The arrows must exist before Place and Paint, which use both without checking, and the bag must
// exist before the handle is made from it.
void VEXKyFlipArrow::Build() {
  SetName(VEXString("VEXKyFlipArrow") + VEXString(_Counter++));
  _bag = new VEX3DBagRep;
  for (auto& arrow : _arrows) {
    arrow = new VEXKyFixedArrowRep;
    arrow->SetInheritanceMode(VEXRep::Colour | VEXRep::LineType | VEXRep::Priority);
    _bag->AddChild(arrow);
  }
  Place();
  Paint();

  _handle.SetInteractiveSet(VEXKyShownHandle::GetCurrentSet());
  VEXKy3DVisuHandle* handle = _handle.Make(this, "_ptrHandle", _bag);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXContext(), &VEXKyFlipArrow::ArrowContext);
  // The end of the contextual menu is treated like the mouse leaving, so the highlight and the
  // preview go away in both cases.
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEndContext(), &VEXKyFlipArrow::ArrowEndPreactivated);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEndPreactivate(), &VEXKyFlipArrow::ArrowEndPreactivated);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXPreactivate(), &VEXKyFlipArrow::ArrowPreactivated);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXActivate(), &VEXKyFlipArrow::ArrowManipulated);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXEdit(), &VEXKyFlipArrow::ArrowEdited);
  ShowByMode();
  _handle.Show();
}

// Ends the handle before destroying the bag it was made from. The pointers are cleared so that a
// later call, such as the destructor's, doesn't destroy the bag again.
HRESULT VEXKyFlipArrow::CleanDependencies() {
  _handle.End();
  _handle.SetInteractiveSet(nullptr);
  if (_bag)
    _bag->Destroy(); // and its arrows
  for (auto& arrow : _arrows)
    arrow = nullptr;
  _bag = nullptr;
  return S_OK;
}

// Without a second direction, (0,0,1) is paired with (0,0,-1). The index of the shown arrow isn't
// touched, so an arrow that was flipped goes on showing the second direction.
void VEXKyFlipArrow::SetDirections(const VEXMathDirectionf& direction, const VEXMathDirectionf* otherDirection) {
  _look.directions[0] = direction;
  _look.directions[1] = otherDirection ? *otherDirection : -direction;
}

void VEXKyFlipArrow::Place() {
  for (int i = 0; i < 2; ++i) {
    _arrows[i]->SetExtendedArea(_look.hasArea);
    _arrows[i]->Modify(_look.origin, _look.directions[i], _look.length, _look.headLength, _look.baseLength, 0, 1, -1);
  }
}

// Attributes belong to the part an arrow plays, not to the arrow itself, so they must be painted
// again whenever the two change places.
void VEXKyFlipArrow::Paint() {
  GetShown()->SetGraphicAttributeSet(_look.shownAttributes);
  GetOther()->SetGraphicAttributeSet(_look.otherAttributes);
}

void VEXKyFlipArrow::ShowByMode() {
  if (!_bag)
    return;
  VEXKySetVisible(GetShown(), _look.isEnabled && _look.showMode == 1);
  VEXKySetVisible(GetOther(), false);
  _handle.Update();
}

// The index goes from 0 to 1 or from 1 to 0 before anything else, so GetOther now returns the
// arrow that was shown until now. Its pick and show modes pass to the new one, and a hidden arrow
// thus stays hidden when flipped. After cleaning, only the index changes.
void VEXKyFlipArrow::FlipArrow() {
  _look.shown = 1 - _look.shown;
  if (!_bag)
    return;
  Paint();
  const VEXKyFixedArrowRep* before = GetOther();
  GetShown()->SetPickMode(before->IsUnpickable());
  GetShown()->SetShowFreeMode(before->GetShowFreeMode());
  GetShown()->SetShowMode(before->IsHidden());
  VEXKySetVisible(GetOther(), false);
  _handle.Update();
}

void VEXKyFlipArrow::GetAttributes(VEXMathPointf& origin, VEXMathDirectionf& shown, VEXMathDirectionf* other) const {
  origin = _look.origin;
  shown = _look.directions[_look.shown];
  if (other)
    *other = _look.directions[1 - _look.shown];
}

// Does nothing once cleaned: even the stored origin and directions keep their former values.
void VEXKyFlipArrow::UpdateArrow(const VEXMathPointf& origin, const VEXMathDirectionf& direction,
                                 VEXMathDirectionf* otherDirection) {
  if (!_bag)
    return;
  _look.origin = origin;
  SetDirections(direction, otherDirection);
  Place();
  Paint();
  _handle.Update();
}

// Replaces the whole set as given; the thickness and priority passed to the constructor aren't
// applied again.
void VEXKyFlipArrow::SetGraphicAttributes(const VEXGraphicAttributeSet& attributes) {
  _look.shownAttributes = attributes;
  if (_bag)
    GetShown()->SetGraphicAttributeSet(attributes);
  _handle.Update();
}

// Both arrows get the text, so it is still there after a flip. It isn't stored in _look.
void VEXKyFlipArrow::SetText(const VEXUnicodeString& text) {
  for (auto& arrow : _arrows)
    if (arrow)
      arrow->AssociateText(text, 1);
  _handle.Update();
}

void VEXKyFlipArrow::SetExtendedArea(unsigned char on) {
  _look.hasArea = on;
  for (auto& arrow : _arrows)
    if (arrow)
      arrow->SetExtendedArea(on);
}

// A count below 1 empties the menu, whereas a positive count with null texts leaves the former
// items.
void VEXKyFlipArrow::SetTextItems(int count, const VEXUnicodeString* texts) {
  if (count < 1)
    _look.items.clear();
  else if (texts)
    _look.items.assign(texts, texts + count);
}

// While disabled, the mode is only remembered; Enable applies it later if it is 1.
HRESULT VEXKyFlipArrow::SetShowMode(unsigned char mode) {
  _look.showMode = mode;
  if (_look.isEnabled)
    ShowByMode();
  return S_OK;
}

// Shown is 0 and Hidden is 1, the same sense as the representation's own flag, where 1 hides.
// Neither _look.showMode nor _look.isEnabled is changed, so the next ShowByMode overrides this.
void VEXKyFlipArrow::SetShowMode(ShowMode mode) {
  if (!_bag)
    return;
  GetShown()->SetShowFreeMode(mode);
  GetShown()->SetShowMode(mode, 1);
  _handle.Update();
}

HRESULT VEXKyFlipArrow::Enable(VEXCommand*, VEXNotification*) {
  _look.isEnabled = true;
  if (_look.showMode == 1)
    ShowByMode();
  return S_OK;
}

HRESULT VEXKyFlipArrow::Disable(VEXCommand*, VEXNotification*) {
  _look.isEnabled = false;
  if (_look.showMode == 1)
    ShowByMode();
  return S_OK;
}

void VEXKyFlipArrow::ArrowManipulated(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _activated);
}

void VEXKyFlipArrow::ArrowEdited(VEXCommand*, VEXNotification*, void*) { SendNotification(GetFather(), _edited); }

void VEXKyFlipArrow::ShowPreview(bool on) {
  if (!_bag || !_look.previewsOnHover)
    return;
  GetOther()->SetShowFreeMode(!on); // it cannot be picked
  GetOther()->SetShowMode(!on);
}

void VEXKyFlipArrow::ArrowPreactivated(VEXCommand*, VEXNotification*, void*) {
  if (_bag && _look.highlightsOnHover)
    GetShown()->SetColor(VEXPalette::Red);
  ShowPreview(true);
  _handle.Update();
}

void VEXKyFlipArrow::ArrowEndPreactivated(VEXCommand*, VEXNotification*, void*) {
  if (_bag && _look.highlightsOnHover)
    GetShown()->SetColor(VEXPalette::Green);
  ShowPreview(false);
  _handle.Update();
}

// Fills the menu anew at each opening. Each item carries its index as callback data, so choosing
// the third one makes GetItemSender return 2. Without a menu nothing is added.
void VEXKyFlipArrow::ArrowContext(VEXCommand*, VEXNotification* notification, void*) {
  VEXDlgContextualMenu* menu = VEXKyGetOpenedMenu(notification);
  for (int i = 0; menu && i < static_cast<int>(_look.items.size()); ++i) {
    auto* item = VEXKyAddNumberedItem<VEXDlgPushItem>(menu, i, _look.items[static_cast<std::size_t>(i)], this);
    AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(), &VEXKyFlipArrow::ActionContextualMenu,
                             VEXDataOfInt(i));
  }
}

void VEXKyFlipArrow::ActionContextualMenu(VEXCommand*, VEXNotification*, void* item) {
  // Stored before sending, so that the father can ask for it while it handles the notification.
  _look.itemSender = VEXIntOfData(item);
  SendNotification(GetFather(), _itemSelected);
}
