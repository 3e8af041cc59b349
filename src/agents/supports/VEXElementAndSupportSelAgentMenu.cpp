/*
 * Asks which support is meant, with texts placed round the picked point. BuildImageMenu makes an
 * item for each candidate that finds a place, and Listen ties it to three callbacks, which receive
 * the item's number counted from one. Pointing at a text shows its support alone; a click makes
 * the value through ProcessPath, or lets the agent wait for another support. As _hovered points
 * into _items, a hover has to end before the items are cleared.
 */
#include "VEXElementAndSupportSelAgent.h"
#include "VEXEventScope.h"
#include "VEXFeatAndSuppGraphicPath.h"
#include "VEXKy3DWireArcLimitsRep.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKyStillThere.h"
#include "VEXMMUIServices.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"
#include "VEXSurface.h"

// Which of the supports is meant, asked round the picked point.

namespace {

constexpr const char* Texts = "VEXElementAndSupportSelAgent";
constexpr int SupportShift = 8, AnotherShift = 12; // millimetres

// Names count from one: position 0 gives SupportItem.1.
VEXString NameOfItem(int position) { return VEXString("SupportItem.") + VEXString(position + 1); }

VEXUnicodeString TextOf(VEXPathElement* support, int position) {
  if (VEXISpecObject_var(support))
    return VEXMMUIServices::GetDisplayName(support, 3);
  // The number is the place in the whole list, not among the geometry: after one feature, the
  // first geometry gets 2.
  if (VEXGeometry_var(support))
    return VEXMsgCatalog::BuildMessage(Texts, "GeometricalElement") + VEXUnicodeString(VEXString(position + 1));
  return {};
}

} // namespace

std::vector<VEXUnicodeString> VEXElementAndSupportSelAgent::GetTexts(const std::vector<VEXPathElement_var>& supports) {
  std::vector<VEXUnicodeString> texts;
  // The size before the insertion is the index of the current support. A text is added even if it
  // is empty, so texts and supports keep the same order, on which BuildImageMenu relies.
  for (const VEXPathElement_var& support : supports)
    texts.push_back(TextOf(support, static_cast<int>(texts.size())));
  VEXKyTellApart(texts);
  return texts;
}

void VEXElementAndSupportSelAgent::BuildImageMenu(VEXSO& candidates) {
  // Clears an older menu but keeps _element, for which this one is being built.
  RemoveImageMenu(true);
  _candidates = candidates.GetElements();
  const int count = candidates.GetSize();
  const std::vector<VEXUnicodeString> texts = GetTexts(_candidates);
  // Three candidates need up to four items, the last for another support. Growing later would move
  // the items and leave _hovered dangling.
  _items.reserve(_candidates.size() + 1); // the one under the mouse is pointed to
  for (int i = 0; i < count; ++i)
    AddImageItem(_candidates[i], texts[i], i, count);
  if (_options & VEXKyOffersAnotherSupport)
    AddExplicitSelectionItem(count);
  std::vector<VEXKyCircleText*> shown;
  for (const Item& item : _items)
    shown.push_back(item.text.get());
  VEXKyBringIntoView(shown);
  // Keeps the element highlighted while the question is open; RemoveImageMenu empties the set
  // again.
  if (_preselectedSet)
    _preselectedSet->AddElement(_element);
  _isMenuShown = true;
}

void VEXElementAndSupportSelAgent::AddImageItem(VEXPathElement* support, const VEXUnicodeString& text, int position,
                                                int count) {
  // A candidate without a place gets no text, so an item's index can differ from its position
  // among the candidates.
  const auto place = VEXKyGetCirclePlace(position, count);
  if (!place)
    return;
  _items.push_back({support, std::make_unique<VEXKyCircleText>(this, _interactiveSet, NameOfItem(position), _anchor,
                                                               text, *place, SupportShift, VEXPalette::Indigo)});
  // Taken after the insertion, so the first item gets 1; the callbacks subtract one.
  Listen(*_items.back().text, VEXDataOfInt(static_cast<int>(_items.size())));
}

void VEXElementAndSupportSelAgent::AddExplicitSelectionItem(int position) {
  const VEXUnicodeString text = VEXMsgCatalog::BuildMessage(Texts, "ExplicitSelection");
  // The null support is how the callbacks recognise this item. With three candidates it is named
  // SupportItem.4.
  _items.push_back({nullptr, std::make_unique<VEXKyCircleText>(this, _interactiveSet, NameOfItem(position), _anchor,
                                                               text, VEXKyCirclePlace{{0, 1}, VEXMiddleCenter, 0},
                                                               AnotherShift, VEXPalette::Amber)});
  Listen(*_items.back().text, VEXDataOfInt(static_cast<int>(_items.size())));
}

void VEXElementAndSupportSelAgent::Listen(VEXKyCircleText& text, void* number) {
  using Agent = VEXElementAndSupportSelAgent;
  AddAnalyseNotificationCB(text.GetHandle(), VEXManipulator::GetVEXPreactivate(), &Agent::HighlightSupportCB, number);
  AddAnalyseNotificationCB(text.GetHandle(), VEXManipulator::GetVEXEndPreactivate(), &Agent::EndHighlightSupportCB,
                           number);
  AddAnalyseNotificationCB(text.GetHandle(), VEXManipulator::GetVEXActivate(), &Agent::SelectSupportCB, number);
  text.Show();
}

void VEXElementAndSupportSelAgent::SetMenuHidden(bool hidden) {
  // A hidden text may never report that the mouse has left it.
  EndHoverOfItem();
  for (const Item& item : _items)
    item.text->SetHidden(hidden);
}

void VEXElementAndSupportSelAgent::RemoveImageMenu(bool keepsElement) {
  // Must come before the items are cleared, because it still uses the text that _hovered points
  // to.
  EndHoverOfItem();
  _items.clear();
  _candidates.clear();
  _isMenuShown = false;
  if (keepsElement)
    return;
  if (_element && _preselectedSet)
    _preselectedSet->Empty();
  _element = nullptr;
}

// After a request for another support the menu is gone but the element is still in the preselected
// set, so that case needs the removal too. Without a question the set is left alone.
void VEXElementAndSupportSelAgent::ForgetQuestion() {
  if (_isMenuShown || _isExplicitRequested)
    RemoveImageMenu();
  _isExplicitRequested = false;
  _element = nullptr;
}

// The mouse on a text

void VEXElementAndSupportSelAgent::HighlightSupportCB(VEXCommand*, VEXNotification*, void* number) {
  EndHoverOfItem();
  // A number of 0 would wrap round to a huge index, so the one test below refuses it as well.
  const auto index = static_cast<std::size_t>(VEXIntOfData(number)) - 1;
  if (index >= _items.size())
    return;
  _hovered = &_items[index];
  _hovered->text->SetHighlighted(true);
  if (!_hovered->support)
    return;
  const bool isFeature = VEXISpecObject_var(_hovered->support);
  // A feature is highlighted through the preselected set. Geometry gets no set and is drawn by
  // ShowGeometry.
  _alone.Show(_candidates, _hovered->support, isFeature ? _preselectedSet : VEXPSO_var());
  if (!isFeature)
    ShowGeometry(_hovered->support);
}

/// What is no feature has no picture of its own.
void VEXElementAndSupportSelAgent::ShowGeometry(VEXPathElement* support) {
  // Each of the two pictures is made at its first use, then changed and shown again. A support
  // that is neither curve nor surface draws nothing.
  if (VEXCurve* curve = VEXCurve_var(support)) {
    if (_curveEnds)
      _curveEnds->Modify(curve, nullptr);
    else {
      _curveEnds = new VEXKy3DWireArcLimitsRep(curve, nullptr);
      _curveEnds->SetColor(VEXPalette::Highlight);
      _images.Add(_curveEnds);
    }
    _curveEnds->SetShowMode(0);
  } else if (VEXSurface* surface = VEXSurface_var(support)) {
    if (_surface)
      _surface->Modify(surface, nullptr, 1, 1, VEXKyWiresAlongLimits);
    else {
      _surface = new VEXKy3DWireSurfaceRep(surface, nullptr, 1, 1, VEXKyWiresAlongLimits, nullptr);
      _surface->SetColor(VEXPalette::Highlight);
      _images.Add(_surface);
    }
    _surface->SetShowMode(0);
  }
  _images.Update();
}

// May be called without a hover, as the menu code does before hiding, removing or highlighting.
// The pictures are hidden and kept.
void VEXElementAndSupportSelAgent::EndHoverOfItem() {
  if (const Item* item = std::exchange(_hovered, nullptr))
    item->text->SetHighlighted(false);
  _alone.End();
  _images.SetShown(_curveEnds, false);
  _images.SetShown(_surface, false);
}

void VEXElementAndSupportSelAgent::EndHighlightSupportCB(VEXCommand*, VEXNotification*, void*) { EndHoverOfItem(); }

void VEXElementAndSupportSelAgent::SelectSupportCB(VEXCommand*, VEXNotification*, void* number) {
  // Noted before any return, so that even a click that leads to nothing is not taken as a pick of
  // what lies below.
  _answeredIn = VEXEventScope::GetNumber();
  const auto index = static_cast<std::size_t>(VEXIntOfData(number)) - 1;
  if (!_element || index >= _items.size())
    return;
  // A copy, since RemoveImageMenu destroys the item.
  const VEXPathElement_var support = _items[index].support;
  if (!support) {
    // The element is kept, because the next pick gives its support in ProcessExplicit.
    RemoveImageMenu(true);
    _isExplicitRequested = true;
    return;
  }
  // Holds the element while RemoveImageMenu sets _element to null.
  const VEXVar<VEXFeatAndSuppGraphicPath> element = _element;
  RemoveImageMenu();
  // Either may have been deleted while the menu was open.
  if (!VEXKyIsStillThere(element) || !VEXKyIsStillThere(support))
    return;
  element->SetChosenSupport(support);
  const auto value = VEXPathElement_var::Take(ProcessPath(element, 1));
  if (!value)
    return;
  // The click fell on a text and not on an element, so the agent sets its value itself.
  SetValue(value);
  _valuationState = 3;
  SetValuation();
}
