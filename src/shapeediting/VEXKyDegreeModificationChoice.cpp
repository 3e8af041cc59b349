/*
 * Turns what a user picks in the menus of the two directions, or types in the orders dialog, into
 * degrees, and gives these to the geometry. Both ways meet in CallbackModify, which decodes the
 * choice, updates _directions, refreshes tags and dialog, has the geometry changed and notifies
 * the father. SetSelectedOrders goes the same way without a sender. The shared state is
 * _directions, with a tag, a wanted degree and menu bounds for either direction; a menu runs from
 * menu.lowest up to, but not including, menu.upper.
 */
#include <algorithm>

#include "VEXCrvDegreeModification.h"
#include "VEXEventScope.h"
#include "VEXIKy3DCurve.h"
#include "VEXKyDegreeModification.h"
#include "VEXKyOrdersDialog.h"
#include "VEXNurbs.h"
#include "VEXSurDegreeModification.h"
#include "VEXXHContext.h"

// The menus: "edit" when there is a link, the degrees, "link", the automatic degree

int VEXKyDegreeModification::GetIndex(const Direction& direction) const {
  // With a link, "edit" takes index 0 and moves the degrees up by one, and "link" stands before
  // the automatic entry, hence 2 * first. For lowest 1 and upper 6, degree 3 is at 3 and the
  // automatic one at 6 - 1 + 2 = 7; without a link they are at 2 and 5.
  const int first = _hasLink ? 1 : 0;
  if (direction.degree == Automatic)
    return direction.menu.upper - direction.menu.lowest + 2 * first;
  return direction.degree - direction.menu.lowest + first;
}

int VEXKyDegreeModification::GetEntry(const Direction& direction, int index) const {
  if (_hasLink && index == 0)
    return EditOrders;
  // The inverse of GetIndex: in the linked menu from 1 to 6, index 6 gives 1 + 6 - 1 = 6, which is
  // upper and so means "link", while 7 falls through to Automatic.
  const int degree = direction.menu.lowest + index - (_hasLink ? 1 : 0);
  if (degree < direction.menu.upper)
    return degree;
  return _hasLink && degree == direction.menu.upper ? LinkOrders : Automatic;
}

bool VEXKyDegreeModification::Offers(const Direction& direction, int degree) const {
  // Without a tag there is no menu to choose from, so not even the automatic degree is offered.
  if (!direction.tag)
    return false;
  return degree == Automatic ? _autoDegree : degree >= direction.menu.lowest && degree < direction.menu.upper;
}

void VEXKyDegreeModification::SetMinimumOrders(int u, int v) {
  _directions[0].minIndex = u;
  _directions[1].minIndex = v;
  for (Direction& direction : _directions)
    LimitClicks(direction, direction.minIndex);
}

void VEXKyDegreeModification::SetMinimumOrdersToActual(int u, int v) {
  if (!_directions[0].tag || !_directions[1].tag)
    return;
  const int toActual[] = {u, v};
  for (int i = 0; i < 2; ++i)
    LimitClicks(_directions[i], toActual[i] ? _directions[i].tag->GetItemSelected() : _directions[i].minIndex);
}

// Degrees

void VEXKyDegreeModification::GetDegrees(int& u, int& v) const {
  u = _directions[0].degree;
  v = _directions[1].degree;
}

void VEXKyDegreeModification::SetSelectedOrders(int u, int v) {
  const int wanted[] = {u, v};
  bool isNew = false;
  // A degree that isn't offered is dropped for its own direction only; the other may still change.
  for (int i = 0; i < 2; ++i)
    if (Offers(_directions[i], wanted[i]) && wanted[i] != _directions[i].degree) {
      _directions[i].degree = wanted[i];
      isNew = true;
    }
  if (!isNew)
    return;
  SetUVSelection(0);
  ShowOrdersInDialog();
  if (_modifyGeometry)
    CallbackModify(nullptr, nullptr, nullptr);
}

void VEXKyDegreeModification::SetContinuityAtEnds(int c1, int c2, int c3, int c4) {
  const int wanted[] = {c1, c2, c3, c4};
  std::transform(wanted, wanted + 4, _continuities, [](int each) { return std::clamp(each, 0, 2); });
}

unsigned char VEXKyDegreeModification::GetLinkOrderStatus(unsigned char ofTags) const {
  // An open dialog decides, unless the tags are asked for; with neither the answer is 0.
  if (const auto tags = GetTags(); !tags.empty() && (!_dialog || ofTags))
    return tags.front()->GetLinkOrderStatus();
  return _dialog ? _dialog->GetLinkOrderStatus() : 0;
}

void VEXKyDegreeModification::SetLinkOrderStatus(unsigned char linked) {
  for (VEXKy3DTextOption* tag : GetTags())
    tag->SetLinkOrderStatus(linked);
  if (_dialog)
    _dialog->SetLinkOrderStatus(linked);
}

// What people choose

void VEXKyDegreeModification::CallbackModify(VEXCommand* sender, VEXNotification*, void* data) {
  int which = 0, entry = 0;
  const bool isTag = std::any_of(_directions, _directions + 2, [&](const Direction& direction) {
    if (!sender || sender != direction.tag)
      return false;
    which = static_cast<int>(&direction - _directions);
    entry = GetEntry(direction, direction.tag->GetItemSelected());
    return true;
  });
  // The entry has been decoded above with the menu bounds it was picked from, before SetGeometry
  // takes in the changed arcs.
  if (HasOtherArcs())
    SetGeometry(_geometry);
  if (isTag)
    Choose(which, entry);
  else if (sender && sender == _dialog)
    ManageOrdersFromOrdersDialog(VEXIntOfData(data) - 1);
  // Reached after "edit" and "link" too: the father is notified anyway, while HasNewDegrees spares
  // the geometry if its degrees are the wanted ones.
  SetUVSelection(1);
  ShowOrdersInDialog();
  ModifyGeometryWithNewDegrees();
  SendNotification(GetFather(), _modified);
}

void VEXKyDegreeModification::Choose(int which, int entry) {
  Direction &chosen = _directions[which], &other = _directions[1 - which];
  if (entry == EditOrders)
    return OpenOrdersDialog(which);
  if (entry == LinkOrders)
    return ToggleLink(which);
  if (!Offers(chosen, entry))
    return;
  chosen.degree = entry;
  // CTRL steps the other direction by itself and goes before the link.
  if (chosen.tag->IsCTRLKeyPressed())
    Step(other, chosen.tag->IsSHIFTKeyPressed());
  else if (GetLinkOrderStatus())
    Follow(other, chosen);
}

void VEXKyDegreeModification::ToggleLink(int which) {
  const bool isLinked = !GetLinkOrderStatus();
  SetLinkOrderStatus(isLinked);
  if (!isLinked)
    return;
  Follow(_directions[1 - which], _directions[which]);
  LetOneOrderLead(which);
}

/// Round through the orders, from an automatic one to the first or last.
void VEXKyDegreeModification::Step(Direction& direction, bool backwards) const {
  if (!direction.tag)
    return;
  const int last = direction.menu.upper - 1;
  // shownMinIndex is a menu index, so "edit" is taken off to get a degree. With lowest 1, upper 6,
  // a link and shownMinIndex 3 the round is 3 to 5: forwards 5 goes to 3, backwards 3 goes to 5.
  // The menu must hold a degree, as clamp needs lowest <= last.
  const int first =
      std::clamp(direction.menu.lowest + direction.shownMinIndex - (_hasLink ? 1 : 0), direction.menu.lowest, last);
  if (backwards)
    direction.degree = direction.degree <= first ? last : direction.degree - 1;
  else
    direction.degree = direction.degree >= last ? first : std::max(direction.degree + 1, first);
}

/// As far as its menu goes.
void VEXKyDegreeModification::Follow(Direction& direction, const Direction& leader) const {
  // Leader 7 gives 5 in a menu from 1 to 5; a direction without a tag keeps its degree.
  if (Offers(direction, leader.degree))
    direction.degree = leader.degree;
  else if (direction.tag)
    direction.degree = std::clamp(leader.degree, direction.menu.lowest, direction.menu.upper - 1);
}

void VEXKyDegreeModification::CallbackPreactivate(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _preactivated);
}

void VEXKyDegreeModification::CallbackSettingsModification(const char*, void*, VEXNotification*, void*, int) {
  if (_Settings)
    _maxOrder = _Settings->GetMaxOrderValue();
}

// The geometry

/// Somebody else has changed it.
bool VEXKyDegreeModification::HasOtherArcs() const {
  int points = 0, degree = 0, arcsU = 0, arcsV = 0;
  if (!_geometry ||
      FAILED(VEXKyDegreeModifServices::GetUVParameters(_geometry, points, degree, arcsU, points, degree, arcsV)))
    return false;
  const auto isOther = [](const Direction& direction, int arcs) {
    return direction.tag && direction.menu.arcs != arcs;
  };
  return isOther(_directions[0], arcsU) || isOther(_directions[1], arcsV);
}

void VEXKyDegreeModification::ModifyGeometryWithNewDegrees() {
  if (!_modifyGeometry || !_geometry || !HasNewDegrees())
    return;
  const VEXEventScope oneStep; // also when a library asks for it
  BeforeDegreesChange();
  if (!GiveDegrees()) {
    Refresh(_redraw); // the modeller refused: the geometry's own degrees
    ShowOrdersInDialog();
  }
  AfterDegreesChange();
}

bool VEXKyDegreeModification::HasNewDegrees() const {
  int points = 0, arcs = 0, degreeU = 0, degreeV = 1;
  VEXKyDegreeModifServices::GetUVParameters(_geometry, points, degreeU, arcs, points, degreeV, arcs);
  return degreeU != _directions[0].degree || degreeV != _directions[1].degree;
}

bool VEXKyDegreeModification::GiveDegrees() {
  const int u = _directions[0].degree, v = _directions[1].degree;
  const auto& [c1, c2, c3, c4] = _continuities;
  VEXGeometry* const geometry = _geometry;
  if (auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry))
    return VEXXHContext::Run([&] {
      const std::unique_ptr<VEXSurDegreeModification> change(CreateSurDegreeModification(_factory, surface, u, v, 1));
      change->SetContinuities(c1, c2, c3, c4);
      change->Run();
    });
  // Such a feature gets no operator here, and the step counts as done.
  if (const VEXIKy3DCurve_var ownDegrees = _feature)
    return true;
  return VEXXHContext::Run([&] {
    auto* curve = dynamic_cast<VEXCurve*>(geometry);
    const std::unique_ptr<VEXCrvDegreeModification> change(CreateCrvDegreeModification(_factory, curve, u, 1));
    change->SetContinuities(c1, c2);
    change->Run();
  });
}
