/*
 * Keeps a list of flip arrows and listens to three notifications of each: activation, edit and
 * choice of a text item. A handler first finds the telling arrow's position and stores it in
 * _arrowSender, then sends the set's own notification to the father. The father can thus ask for
 * the sender while it handles the event. Arrows leave the set through End, which cleans them and
 * requests their delayed destruction.
 */
#include "VEXKySetOfFlipArrow.h"

void VEXKySetOfFlipArrow::Add(const VEXMathPointf& origin, const VEXMathDirectionf& direction,
                              const VEXGraphicAttributeSet& attributes, int length, int headLength, int baseLength,
                              short thickness, unsigned char previewOnHover, unsigned char highlightOnHover,
                              int priority, VEXMathDirectionf* otherDirection, unsigned char relayActivation) {
  Add(new VEXKyFlipArrow(this, origin, direction, attributes, length, headLength, baseLength, thickness, previewOnHover,
                         highlightOnHover, priority, otherDirection));
  // The flag belongs to the set, not to the arrow: the latest call of this overload decides for
  // all arrows, including those added before.
  _relaysActivation = relayActivation;
}

void VEXKySetOfFlipArrow::Add(VEXKyFlipArrow* arrow) {
  if (!arrow)
    return;
  _arrows.emplace_back(arrow);
  // The newest arrow counts as the sender until another one tells something.
  _arrowSender = GetNbArrows();
  AddAnalyseNotificationCB(arrow, arrow->GetArrowActivateNotification(), &VEXKySetOfFlipArrow::SetOfArrowsManipulated);
  AddAnalyseNotificationCB(arrow, arrow->GetArrowEditNotification(), &VEXKySetOfFlipArrow::SetOfArrowsEdited);
  AddAnalyseNotificationCB(arrow, arrow->GetArrowItemSelectedNotification(),
                           &VEXKySetOfFlipArrow::SetOfArrowsItemSelected);
}

void VEXKySetOfFlipArrow::End(VEXKyFlipArrow* arrow) {
  arrow->CleanDependencies();
  arrow->RequestDelayedDestruction();
}

void VEXKySetOfFlipArrow::Remove(int position) {
  VEXKyFlipArrow* arrow = GetArrow(position);
  if (!arrow)
    return;
  // Ended while the list still holds it. After the erase later arrows move down by one: Remove(1)
  // makes the former arrow 2 arrow 1.
  End(arrow);
  _arrows.erase(_arrows.begin() + position - 1);
}

void VEXKySetOfFlipArrow::RemoveAll() {
  for (const auto& arrow : _arrows)
    End(arrow);
  _arrows.clear();
  _arrowSender = 0;
}

// The arrows stay in the list and keep their positions, unlike after RemoveAll.
void VEXKySetOfFlipArrow::CleanDependencies() {
  for (const auto& arrow : _arrows)
    arrow->CleanDependencies();
}

// With three arrows, positions 1 to 3 read indexes 0 to 2; 0 and 4 give null. A sender of 0
// therefore means no arrow.
VEXKyFlipArrow* VEXKySetOfFlipArrow::GetArrow(int position) const {
  return position >= 1 && position <= GetNbArrows() ? _arrows[static_cast<std::size_t>(position) - 1] : nullptr;
}

// Gives 0 for a command that is not in the set, which GetArrow turns into null.
int VEXKySetOfFlipArrow::Locate(const VEXCommand* arrow) const {
  for (int position = 1; position <= GetNbArrows(); ++position)
    if (GetArrow(position) == arrow)
      return position;
  return 0;
}

void VEXKySetOfFlipArrow::SetTextItems(int count, const VEXUnicodeString* texts) {
  for (const auto& arrow : _arrows)
    arrow->SetTextItems(count, texts);
}

void VEXKySetOfFlipArrow::SetTextItemsOnArrow(int position, int count, const VEXUnicodeString* texts) {
  if (VEXKyFlipArrow* arrow = GetArrow(position))
    arrow->SetTextItems(count, texts);
}

void VEXKySetOfFlipArrow::SetOfArrowsManipulated(VEXCommand* arrow, VEXNotification*, void*) {
  // With relaying off a click changes nothing here, not even the sender. Edits and item choices
  // are passed on regardless.
  if (!_relaysActivation)
    return;
  _arrowSender = Locate(arrow);
  SendNotification(GetFather(), _activated);
}

void VEXKySetOfFlipArrow::SetOfArrowsEdited(VEXCommand* arrow, VEXNotification*, void*) {
  _arrowSender = Locate(arrow);
  SendNotification(GetFather(), _edited);
}

void VEXKySetOfFlipArrow::SetOfArrowsItemSelected(VEXCommand* arrow, VEXNotification*, void*) {
  _arrowSender = Locate(arrow);
  // The item number is read before the father is told, so that GetNumItemSelected answers with the
  // new pair. If the sender is not in the set, the former number stays.
  if (const VEXKyFlipArrow* sender = GetArrowSender())
    _itemSelected = sender->GetItemSender();
  SendNotification(GetFather(), _itemChosen);
}
