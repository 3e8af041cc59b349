/*
 * Keeps a list of point handles in order and lets the father deal with them as one. Each way of
 * adding ends in the same method, which hooks up the callbacks and makes the new handle the
 * current one. When a handle reports something, it becomes the current one first, and the set then
 * sends its own notification to the father. Positions are checked in one place, so calls with a
 * position that does not exist simply do nothing.
 */
#include "VEXKySetOfPointTranslator.h"

#include <algorithm>

VEXKySetOfPointTranslator::VEXKySetOfPointTranslator(VEXCommand* father)
    : VEXCommand(father, "VEXKySetOfPointTranslator"), _settingsSuffix(father ? father->GetName() : VEXString()) {}

VEXKySetOfPointTranslator::VEXKySetOfPointTranslator(VEXCommand* father, VEXString& settingsSuffix)
    : VEXCommand(father, "VEXKySetOfPointTranslator"), _settingsSuffix(settingsSuffix) {}

// Coming

int VEXKySetOfPointTranslator::AddOn(VEXGeometry* geometry, int position) {
  // Tested before anything is created: 0 and -2 are refused, while -1 and all positive numbers
  // pass.
  if (!IsWelcome(position))
    return -1;
  auto* translator = new VEXKyPointTranslator(this, _settingsSuffix, VEXSymbolType(5), 1, 0);
  translator->SetGeometry(geometry, nullptr, 1);
  return Add(translator, position);
}

int VEXKySetOfPointTranslator::Add(VEXMathPoint& point, VEXMathDirection* d1, VEXMathDirection* d2, int position) {
  const int added = AddOn(nullptr, position);
  // After a refusal added is -1, for which Modify finds no translator and does nothing.
  Modify(added, point, d1, d2);
  return added;
}

int VEXKySetOfPointTranslator::Add(VEXBody* wire, double ratio, int position) {
  const int added = AddOn(wire, position);
  if (VEXKyPointTranslator* translator = GetTranslator(added))
    translator->Set(ratio, 0);
  return added;
}

int VEXKySetOfPointTranslator::Add(VEXCurve* curve, VEXCrvParam& param, int position) {
  const int added = AddOn(curve, position);
  Modify(added, param);
  return added;
}

int VEXKySetOfPointTranslator::Add(VEXSurface* surface, VEXSurParam& param, int position) {
  const int added = AddOn(surface, position);
  Modify(added, param);
  return added;
}

int VEXKySetOfPointTranslator::Add(VEXKyPointTranslator* translator, int position) {
  // Needed again here, since this method can also be called directly with a translator made
  // elsewhere.
  if (!translator || !IsWelcome(position))
    return -1;
  translator->SetFather(this);
  // Each notification is also handed over as the callback's data. That is how the single Relay
  // knows which of the set's own to send.
  for (VEXNotification* own : std::initializer_list<VEXNotification*>{_beginModify, _modify, _endModify, _selection,
                                                                      _preactivate, _endPreactivate, _contextualMenu})
    AddAnalyseNotificationCB(translator, own, &VEXKySetOfPointTranslator::Relay, own);
  AddAnalyseNotificationCB(translator, VEXManipulator::GetVEXEdit(), &VEXKySetOfPointTranslator::TransEditedCB);
  const int last = GetNumberOfTranslator() + 1;
  // With three points, last is 4: position 2 pushes the old second and third back by one, while 9
  // and -1 both give 4. Indices that a caller has kept may therefore be out of date after an
  // insertion.
  _current = position == -1 ? last : std::min(position, last);
  _translators.emplace(_translators.begin() + _current - 1, translator);
  return _current;
}

// Moving

void VEXKySetOfPointTranslator::Modify(int position, VEXMathPoint& point, VEXMathDirection* d1, VEXMathDirection* d2) {
  if (VEXKyPointTranslator* translator = GetTranslator(position))
    translator->Set(point, d1, d2, nullptr, nullptr, 1);
}

void VEXKySetOfPointTranslator::Modify(int position, VEXCrvParam& param) {
  if (VEXKyPointTranslator* translator = GetTranslator(position))
    translator->Set(param);
}

void VEXKySetOfPointTranslator::Modify(int position, VEXSurParam& param) {
  if (VEXKyPointTranslator* translator = GetTranslator(position))
    translator->Set(param, nullptr, nullptr, 0, 1);
}

// Going

void VEXKySetOfPointTranslator::RemoveTranslator(int position) {
  VEXKyPointTranslator* translator = GetTranslator(position);
  if (!translator)
    return;
  // Both calls must come before the erase, which drops the pointer that the set holds.
  translator->CleanDependencies();
  translator->RequestDelayedDestruction();
  _translators.erase(_translators.begin() + position - 1);
  // Those behind the removed one move up: of four points without the second, the old third and
  // fourth are now 2 and 3, and 3 is current. Once the list is empty this gives 0.
  _current = GetNumberOfTranslator();
}

void VEXKySetOfPointTranslator::RemoveAll() {
  // Taking the last one each time means that no other position shifts, and the position is valid
  // as long as the list is not empty.
  while (!_translators.empty())
    RemoveLast();
}

void VEXKySetOfPointTranslator::CleanDependencies() {
  for (const auto& translator : _translators)
    translator->CleanDependencies();
}

// State

VEXKyPointTranslator* VEXKySetOfPointTranslator::GetTranslator(int position) const {
  // The other methods rely on this test: it turns 0, the current index of an empty set, and -1, a
  // refused addition, into null.
  const bool isThere = position >= 1 && position <= GetNumberOfTranslator();
  return isThere ? _translators[static_cast<std::size_t>(position) - 1] : nullptr;
}

void VEXKySetOfPointTranslator::SetCurrentState(int mask, int on) {
  if (VEXKyPointTranslator* translator = GetCurrentTranslator())
    translator->SetState(mask, on, 1);
}

void VEXKySetOfPointTranslator::InvertSensitivity() {
  if (_translators.empty())
    return;
  // One flag is set for all instead of turning each one over, so they end up alike even if
  // SetCurrentState had changed a single one.
  _isVisible = !_isVisible;
  for (const auto& translator : _translators)
    translator->SetState(VEXKyPointTranslator::IsVisible, _isVisible, 1);
}

// What they tell

void VEXKySetOfPointTranslator::Relay(VEXCommand* translator, VEXNotification*, void* own) {
  const auto sender = std::ranges::find(_translators, translator, [](const auto& one) -> VEXCommand* { return one; });
  if (sender == _translators.end()) // removed a moment ago
    return;
  // Set before sending, so that the father can ask for the current translator while it handles the
  // notification. The iterator counts from 0: the third element becomes position 3.
  _current = static_cast<int>(sender - _translators.begin()) + 1;
  SendNotification(GetFather(), static_cast<VEXNotification*>(own));
}

void VEXKySetOfPointTranslator::TransEditedCB(VEXCommand*, VEXNotification* edited, void*) {
  // An edit is passed on as it came and, unlike in Relay, leaves the current index alone.
  SendNotification(GetFather(), edited);
}
