/*
 * Offers candidates as texts round a point and turns mouse events on them into a value. Each entry
 * gets a number as the data of its callbacks, from 1 for a candidate and 0 for the button, and
 * Find and FindSupport lead from it back to the entry and its path. Hovering sets the value for
 * the time being, leaving clears it, and a click sets it and accepts. Whatever destroys entries
 * calls EndHover first, because the hovered one is held by a plain pointer.
 */
#include "VEXKyCircleTextMenu.h"

#include "VEXFrmEditor.h"
#include "VEXIAlias.h"
#include "VEXIMfBiDimResult.h"
#include "VEXKyStillThere.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"
#include "VEXSurface.h"

VEXKyCircleTextMenu::VEXKyCircleTextMenu(const VEXString& name) : VEXClass(name) {
  if (const VEXFrmEditor* editor = GetEditor()) {
    _interactiveSet = editor->GetISO();
    _highlightSet = editor->GetHSO();
  }
}

VEXKyCircleTextMenu::~VEXKyCircleTextMenu() { CleanUpDependencies(); }

void VEXKyCircleTextMenu::SetPositionAndSupports(const VEXMathPoint& position, VEXSO* candidates) {
  // Holds the candidates during the clean-up, which lets go of the former supports.
  const VEXSO_var kept(candidates);
  CleanUpDependencies();
  _position = position;
  if (candidates)
    _supports = candidates->GetElements();
  std::vector<VEXUnicodeString> texts;
  for (VEXPathElement* path : _supports)
    texts.push_back(DisplayPath(path));
  // Done before the entries are made, since each measures its text when it is built.
  VEXKyTellApart(texts);
  const auto count = static_cast<int>(texts.size());
  for (int i = 0; i < count; ++i)
    AddTextItem(texts[static_cast<std::size_t>(i)], i, count);
  BringIntoView();
}

// The texts

/// Up to three names, from the leaf upwards.
VEXUnicodeString VEXKyCircleTextMenu::DisplayPath(VEXPathElement* path) {
  // A path with neither a surface nor such a result gets an empty text.
  if (!path->Search(VEXSurface::ClassId()) && !path->Search(VEXIMfBiDimResult::ClassId()))
    return "";
  if (path->GetSize() == 1)
    return VEXMsgCatalog::BuildMessage("VEXKyCircleTextMenu", "GeometricalElement");
  VEXUnicodeString names;
  int count = 0;
  // Elements without an alias are passed over and do not count towards the three. A path Part,
  // Body, Set, Face, all named, gives Face/Set/Body.
  for (int i = path->GetSize(); i >= 1 && count < 3; --i)
    if (const VEXIAlias_var named(path->GetElement(i)); named && !named->GetAlias().IsEmpty())
      names += (count++ ? "/" : "") + named->GetAlias();
  return names;
}

void VEXKyCircleTextMenu::AddTextItem(const VEXUnicodeString& text, int position, int count) {
  // Positions count from 0 and numbers from 1: position 2 becomes SupportItem.3 with number 3, and
  // its path is _supports[2].
  if (const auto place = VEXKyGetCirclePlace(position, count))
    _items.push_back(MakeEntry(VEXString("SupportItem.") + VEXString(position + 1), text, *place, 8, VEXPalette::Indigo,
                               position + 1));
}

void VEXKyCircleTextMenu::AddExplicitButton(const VEXUnicodeString& text) {
  // A second call replaces the button, which may be the entry under the mouse; the hover must not
  // outlive it.
  EndHover();
  _button = MakeEntry("ExplicitButton", text, {{0, 1}, VEXMiddleCenter, 0}, 12, VEXPalette::Amber, 0);
  // The button widens the common box, so the whole group is placed anew.
  BringIntoView();
}

std::unique_ptr<VEXKyCircleText> VEXKyCircleTextMenu::MakeEntry(const VEXString& name, const VEXUnicodeString& text,
                                                                const VEXKyCirclePlace& place, int shift,
                                                                unsigned color, int number) {
  auto entry = std::make_unique<VEXKyCircleText>(this, _interactiveSet, name, _position, text, place, shift, color);
  VEXKy3DVisuHandle* handle = entry->GetHandle();
  void* data = VEXDataOfInt(number);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXPreactivate(), &VEXKyCircleTextMenu::PreactivateCB, data);
  // Either event ends the hover. If both come, the second finds nothing hovered and changes
  // nothing.
  for (const char* event : {VEXManipulator::GetVEXEndPreactivate(), VEXManipulator::GetVEXEndContext()})
    AddAnalyseNotificationCB(handle, event, &VEXKyCircleTextMenu::EndPreactivateCB, data);
  AddAnalyseNotificationCB(handle, VEXManipulator::GetVEXActivate(), &VEXKyCircleTextMenu::ActivateCB, data);
  // Shown last, once the callbacks are in place, so no event is missed.
  entry->Show();
  return entry;
}

template <class Act> void VEXKyCircleTextMenu::ForEach(const Act& act) const {
  for (const auto& item : _items)
    act(*item);
  if (_button)
    act(*_button);
}

void VEXKyCircleTextMenu::BringIntoView() {
  std::vector<VEXKyCircleText*> entries;
  ForEach([&entries](VEXKyCircleText& entry) { entries.push_back(&entry); });
  VEXKyBringIntoView(entries);
}

void VEXKyCircleTextMenu::SetHidden(bool hidden) {
  ForEach([hidden](VEXKyCircleText& entry) { entry.SetHidden(hidden); });
}

void VEXKyCircleTextMenu::ShowMenu() { SetHidden(false); }

void VEXKyCircleTextMenu::HideMenu() {
  // Takes back the highlight and the lone candidate, which would otherwise stay after the texts
  // are gone; the value is kept.
  EndHover();
  SetHidden(true);
}

void VEXKyCircleTextMenu::CleanUpDependencies() {
  // Has to come before the lists are emptied: _hovered points into them.
  EndHover();
  _items.clear();
  _button.reset();
  _supports.clear();
}

// The mouse

VEXKyCircleText* VEXKyCircleTextMenu::Find(void* number) const {
  // 0 gives the button, or null while there is none; a number past the end gives null too. A
  // negative one becomes very large as std::size_t and ends the same way.
  const auto index = static_cast<std::size_t>(VEXIntOfData(number));
  return !index ? _button.get() : index <= _items.size() ? _items[index - 1].get() : nullptr;
}

VEXPathElement* VEXKyCircleTextMenu::FindSupport(void* number) const {
  const auto index = static_cast<std::size_t>(VEXIntOfData(number));
  return index && index <= _supports.size() ? _supports[index - 1] : nullptr;
}

VEXPathElement* VEXKyCircleTextMenu::GetValue() const { return VEXKyIsStillThere(_value) ? _value : nullptr; }

void VEXKyCircleTextMenu::PreactivateCB(VEXCommand*, VEXNotification*, void* number) {
  // Moving straight from one text to the next must not leave two highlighted, whether or not the
  // end of the first was announced.
  EndHover();
  _hovered = Find(number);
  if (!_hovered)
    return;
  _hovered->SetHighlighted(true);
  // Null for the button, so hovering it also drops an earlier value.
  _value = FindSupport(number);
  if (_value)
    _alone.Show(_supports, _value, _highlightSet);
}

void VEXKyCircleTextMenu::EndHover() {
  // Emptied before the entry is touched, which makes a second call harmless.
  if (VEXKyCircleText* entry = std::exchange(_hovered, nullptr))
    entry->SetHighlighted(false);
  _alone.End();
}

void VEXKyCircleTextMenu::EndPreactivateCB(VEXCommand*, VEXNotification*, void*) {
  if (!_hovered)
    return; // a click has ended it, and the choice counts
  EndHover();
  _value = nullptr;
}

void VEXKyCircleTextMenu::ActivateCB(VEXCommand*, VEXNotification*, void* number) {
  EndHover();
  _value = FindSupport(number);
  // Null is the button and counts as an answer. A candidate that has been removed meanwhile is not
  // accepted, and the menu goes on.
  if (!_value || VEXKyIsStillThere(_value))
    Accept();
}
