/*
 * Makes the tags for the orders, puts them beside the geometry and selects the entry of the
 * present degree. SetGeometry leads through all of it: CreateOrderManipulators works out a menu
 * for each direction, CreateOrderTag makes a tag when that menu is new, and Refresh reads the
 * degrees, finds the places and sets the selection. Without geometry the degrees and places are
 * those the caller gave. U and V share the same code through _directions, where a null tag means
 * that there is nothing to choose. Color, visibility and limits are kept here as well as in the
 * tags, because a tag may be replaced at any change of menu.
 */
#include "VEXKyDegreeModification.h"

#include <algorithm>

#include "VEXKyDocumentServices.h"
#include "VEXKyOrdersDialog.h"
#include "VEXNurbs.h"
#include "VEXXHContext.h"

namespace {
constexpr int orderShown = 0x200; // setting of the dashboard
constexpr int orderTagCode = 544; // by which those who gather tags know them
} // namespace

// Numbers the components, so that each gets a name of its own.
int VEXKyDegreeModification::_Counter = 0;

// The other constructors all come through here, so the factory, the options and the greatest order
// are set before any tag is made. Without settings the greatest order stays 16 and no change of it
// is heard.
VEXKyDegreeModification::VEXKyDegreeModification(VEXCommand* father, const VEXString& name, VEXGeoFactory* factory,
                                                 unsigned char redraw, unsigned char reverseShift,
                                                 unsigned char modifyGeometry, unsigned char dashboard,
                                                 unsigned char autoDegree, unsigned char linkOption)
    : VEXClass(father, name, 0), _factory(factory ? VEXVar<VEXGeoFactory>(factory) : GetCurrentGeoFactory()),
      _redraw(redraw), _reverseShift(reverseShift), _modifyGeometry(modifyGeometry), _dashboard(dashboard),
      _autoDegree(autoDegree && !modifyGeometry), _linkOption(linkOption) {
  SetName(VEXString("VEXKyDegreeModification") + VEXString(_Counter++));
  if (!_Settings)
    return;
  _settingsEar.Open(*this, _Settings, VEXKyGlobalUserSettings::MaxOrderModification(),
                    &VEXKyDegreeModification::CallbackSettingsModification);
  _maxOrder = _Settings->GetMaxOrderValue();
}

VEXKyDegreeModification::VEXKyDegreeModification(VEXGeoFactory* factory, VEXGeometry* geometry, VEXCommand* father,
                                                 unsigned char redraw, unsigned char reverseShift,
                                                 unsigned char modifyGeometry, unsigned char dashboard,
                                                 unsigned char autoDegree, unsigned char linkOption)
    : VEXKyDegreeModification(father, "VEXKyDegreeModification", factory, redraw, reverseShift, modifyGeometry,
                              dashboard, autoDegree, linkOption) {
  SetGeometry(geometry);
  SetVisibility(1, redraw);
}

VEXKyDegreeModification::VEXKyDegreeModification(VEXGeoFactory* factory, VEXCommand* father, int degreeU, int degreeV,
                                                 VEXMathPoint& positionU, VEXMathPoint& positionV,
                                                 VEXMathDirection& directionU, VEXMathDirection& directionV,
                                                 unsigned char redraw, unsigned char reverseShift,
                                                 unsigned char dashboard, unsigned char autoDegree,
                                                 unsigned char linkOption)
    : VEXKyDegreeModification(father, "VEXKyDegreeModification", factory, redraw, reverseShift, 0, dashboard,
                              autoDegree, linkOption) {
  // The type and the degrees must be set before the tags are made, since the menus are worked out
  // from them. The places come after, because Refresh moves only tags that exist.
  _type = VEXKyFreePlaceType;
  _directions[0].degree = degreeU;
  _directions[1].degree = degreeV;
  CreateOrderManipulators();
  ChangeUVTextPosition(positionU, positionV, directionU, directionV);
  SetVisibility(1, redraw);
}

VEXKyDegreeModification::VEXKyDegreeModification(const VEXCommand* father, const VEXString& name,
                                                 unsigned char linkOption)
    : VEXKyDegreeModification(const_cast<VEXCommand*>(father), name, nullptr, 1, 0, 0, 1, 0, linkOption) {}

VEXKyDegreeModification::~VEXKyDegreeModification() { CleanDependencies(); }

void VEXKyDegreeModification::EndTags() {
  for (Direction& direction : _directions) {
    End(direction.tag);
    // An empty menu, lowest 1 and upper 0, so that no numbers of the old geometry remain.
    direction.menu = {};
  }
  CloseOrdersDialog();
}

// Tags and panel end first, while the geometry and the factory are still held; the base is cleaned
// last.
HRESULT VEXKyDegreeModification::CleanDependencies() {
  EndTags();
  _settingsEar.Close(*this);
  _geometry = nullptr;
  _factory = nullptr;
  Clean();
  return S_OK;
}

// The tags

std::vector<VEXKy3DTextOption*> VEXKyDegreeModification::GetTags() const { return GetTagsOf(_directions); }

void VEXKyDegreeModification::SetGeometry(VEXGeometry* geometry) {
  if (!_factory || !geometry)
    return;
  // Reset first, since GetGeometryType leaves the type alone for other kinds. Those then leave no
  // geometry, and CreateOrderManipulators ends both tags.
  _type = VEXKyNoGeomType;
  VEXKyDegreeModifServices::GetGeometryType(geometry, _type);
  _geometry = _type == VEXKyNoGeomType ? nullptr : geometry;
  CreateOrderManipulators();
  Refresh(_redraw);
  ShowOrdersInDialog();
  // The tags may be new, so a component that is disabled passes its state on to them again.
  if (!IsEnabled())
    Disable(nullptr, nullptr);
}

void VEXKyDegreeModification::CreateOrderManipulators() {
  // These values matter where nothing is written over them: a curve leaves points and degree in V
  // at 0, what doesn't exist yet counts as one arc with degree + 1 points, and GetUVMinMax mostly
  // keeps the upper bound.
  int points[2] = {}, degrees[2] = {}, arcs[2] = {1, 1}, lowest[2], upper[2] = {_maxOrder, _maxOrder};
  if (_geometry)
    VEXKyDegreeModifServices::GetUVParameters(_geometry, points[0], degrees[0], arcs[0], points[1], degrees[1],
                                              arcs[1]);
  else
    for (int i = 0; i < 2; ++i)
      degrees[i] = _directions[i].degree, points[i] = degrees[i] + 1;
  VEXKyDegreeModifServices::GetUVMinMax(_maxOrder, points[0], degrees[0], arcs[0], lowest[0], upper[0], points[1],
                                        degrees[1], arcs[1], lowest[1], upper[1]);
  const bool hasV = _type == VEXKyNurbsSurfaceType || _type == VEXKyFreePlaceType;
  _hasLink = _linkOption && hasV;
  // The menu holds the control points reckoned back to degree 0, so that a mere change of degree
  // leaves it equal: 8 points of degree 5 in 3 arcs give 8 - 15 = -7, and 11 points of degree 6
  // give 11 - 18 = -7 too. The tag can then stay. Only with an automatic entry does the present
  // degree count, because its text names it.
  for (int i = 0; i < 2; ++i)
    if (_type != VEXKyNoGeomType && (i == 0 || hasV))
      CreateOrderTag(
          i, {_type, lowest[i], upper[i], arcs[i], points[i] - degrees[i] * arcs[i], _autoDegree ? degrees[i] : 0});
    else
      End(_directions[i].tag);
}

void VEXKyDegreeModification::CreateOrderTag(int which, const Menu& menu) {
  Direction& direction = _directions[which];
  if (direction.tag && direction.menu == menu)
    return;
  // Read before the old tag ends, so that the new one can take the state over.
  const unsigned char isLinked = GetLinkOrderStatus();
  End(direction.tag);
  direction.menu = menu;
  // An empty range gives no tag, but the menu is remembered.
  if (menu.lowest >= menu.upper)
    return;
  // Must agree with what GetOrderMessages adds: degrees 3 up to 16 with link and automatic order
  // make 13 + 2 + 1 = 16 entries.
  const int count = menu.upper - menu.lowest + (_hasLink ? 2 : 0) + (_autoDegree ? 1 : 0);
  Texts items(static_cast<std::size_t>(count)), shortTexts(items);
  // Turns the points of degree 0 back into those of the current degree. Where that is 0 the texts
  // come out the same: -7 points at degree 0 in 3 arcs give -7 + 6 * 3 = 11 at degree 6.
  VEXKyDegreeModifServices::GetOrderMessages(_type, which == 0, menu.points + menu.current * menu.arcs, menu.current,
                                             menu.arcs, menu.lowest, menu.upper, count, items.data(), shortTexts.data(),
                                             _autoDegree, _hasLink);
  direction.tag = CreateTag(direction.position, items, shortTexts, _hasLink, &VEXKyDegreeModification::CallbackModify,
                            &VEXKyDegreeModification::CallbackPreactivate, which + 1);
  direction.shortTexts = shortTexts;
  direction.showsOtherOrder = false;
  VEXKy3DTextOption* const tag = direction.tag;
  tag->SetNoSeperatorInContextualMenu();
  tag->SetLinkOrderStatus(isLinked);
  LimitClicks(direction, direction.minIndex);
  if (_color)
    tag->SetColor(*_color);
  // Without the dashboard the tag takes over the visibility set last; otherwise Adopt ties it to
  // the setting for orders.
  if (!_dashboard)
    tag->SetVisibility(_isVisible, 0);
  Adopt(tag, _dashboard ? orderShown : 0);
}

/// Clicks run through the orders alone, not through "edit" and "link".
void VEXKyDegreeModification::LimitClicks(Direction& direction, int minIndex) {
  direction.shownMinIndex = minIndex;
  if (!direction.tag)
    return;
  // With link, "edit" stands at 0 and the orders at 1 to this number: degrees 3 up to 16 are the
  // entries 1 to 13, and "link" follows at 14. A limit of -1 is therefore raised to 1.
  const int orders = direction.menu.upper - direction.menu.lowest;
  if (_hasLink)
    direction.tag->SetMinMaxIndex(std::max(minIndex, 1), orders);
  else
    direction.tag->SetMinMaxIndex(minIndex, -1);
}

void VEXKyDegreeModification::Refresh(unsigned char redraw) {
  if (_geometry) {
    int points = 0, arcs = 0;
    // A curve has no degree in V and leaves this one as it is. Points and arcs are of no use here,
    // so both directions write to the same variables.
    _directions[1].degree = 1;
    VEXKyDegreeModifServices::GetUVParameters(_geometry, points, _directions[0].degree, arcs, points,
                                              _directions[1].degree, arcs);
    FindPlaces();
  }
  // Without redraw, since SetPosition below redraws each tag if asked to.
  SetUVSelection(0);
  for (const Direction& direction : _directions) {
    if (!direction.tag)
      continue;
    VEXMathDirection shift = _reverseShift ? VEXMathDirection(direction.shift * -1) : direction.shift;
    direction.tag->SetShiftDirection(shift, _tagDistance);
    direction.tag->SetPosition(direction.position, redraw);
  }
}

/// Beside the low borders of a surface, at the middle of a curve.
void VEXKyDegreeModification::FindPlaces() {
  const auto put = [](Direction& direction, const VEXMathPoint& at, const VEXMathPoint& from, const VEXMathPoint& to) {
    direction.position = at;
    direction.shift = VEXMathDirection(to - from);
  };
  // These places remain when the limits are no good, and for V when the geometry is a curve.
  for (Direction& direction : _directions)
    put(direction, {}, {}, {1, 0, 0});
  VEXXHContext::Run([&] {
    if (const auto* surface = dynamic_cast<const VEXSurface*>(static_cast<VEXGeometry*>(_geometry))) {
      VEXSurLimits limits;
      surface->GetLimits(limits);
      if (limits.GetStatus() != 0)
        return;
      const auto at = [&](double u, double v) {
        VEXSurParam param;
        param.SetParam(u, v, limits);
        return surface->EvalPoint(param);
      };
      // Parameters are fractions of the limits. The tag of U stands on the border where V is
      // lowest, that of V where U is lowest, each shifted away from the inside; Refresh turns this
      // round for _reverseShift.
      const VEXMathPoint inside = at(0.3, 0.3), besideV = at(0.3, 0), besideU = at(0, 0.3);
      put(_directions[0], besideV, inside, besideV);
      put(_directions[1], besideU, inside, besideU);
    } else if (const auto* curve = dynamic_cast<const VEXCurve*>(static_cast<VEXGeometry*>(_geometry))) {
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      if (limits.GetStatus() != 0)
        return;
      VEXCrvParam middle;
      middle.SetParam(0.5, limits);
      const VEXMathPoint point = curve->EvalPoint(middle);
      // The shift of a curve's tag points from its middle towards its start.
      put(_directions[0], point, point, curve->EvalPoint(limits.GetLow()));
    }
  });
}

// The places given here last only without geometry; with one, Refresh has FindPlaces set them
// again.
void VEXKyDegreeModification::ChangeUVTextPosition(const VEXMathPoint& positionU, const VEXMathPoint& positionV,
                                                   const VEXMathDirection& directionU,
                                                   const VEXMathDirection& directionV) {
  _directions[0].position = positionU, _directions[0].shift = directionU;
  _directions[1].position = positionV, _directions[1].shift = directionV;
  Refresh(_redraw);
}

/// An order that can't be chosen is seen all the same.
void VEXKyDegreeModification::SetUVSelection(unsigned char redraw) {
  for (Direction& direction : _directions) {
    // A degree below 0 has not been set yet.
    if (!direction.tag || direction.degree < 0)
      continue;
    const bool isOffered = Offers(direction, direction.degree);
    // A degree without an entry borrows the first one: its text is replaced and index 0 selected.
    // For a curve of degree 2 in 2 arcs, whose menu starts at 3, the first entry then shows the 4
    // control points of degree 2. Once the degree is offered again, showsOtherOrder has the
    // original texts put back, a single time.
    if (!isOffered || direction.showsOtherOrder) {
      const Menu& menu = direction.menu;
      // A copy, so that the direction keeps the texts of the menu itself.
      Texts shown = direction.shortTexts;
      if (!isOffered)
        VEXKyDegreeModifServices::GetShortMessage(_type, &direction == _directions,
                                                  menu.points + menu.current * menu.arcs, menu.current, menu.arcs,
                                                  direction.degree, shown.front());
      direction.tag->SetShortText(static_cast<int>(shown.size()), shown.data(), 0);
      direction.showsOtherOrder = !isOffered;
    }
    direction.tag->SetItemSelected(isOffered ? GetIndex(direction) : 0, redraw);
  }
}

// Adds one code for each tag, so the entries added to the two lists correspond.
void VEXKyDegreeModification::UpdateUVManipsForPCS(VEXListPtrVEXCommand& tags, VEXRawCollint& codes) const {
  for (VEXKy3DTextOption* tag : GetTags()) {
    tags.Append(tag);
    codes.Append(orderTagCode);
  }
}

// How they are shown

void VEXKyDegreeModification::SetColor(unsigned int color) {
  // Kept for tags that are made later, which CreateOrderTag colors with it.
  _color = color;
  for (VEXKy3DTextOption* tag : GetTags())
    tag->SetColor(color);
}

void VEXKyDegreeModification::SetVisibility(int visible, unsigned char redraw) {
  if (_dashboard)
    return;
  _isVisible = visible;
  for (VEXKy3DTextOption* tag : GetTags())
    tag->SetVisibility(visible, redraw);
}

int VEXKyDegreeModification::GetVisibility() const {
  // The tag of U answers for both directions; without it the result is 0.
  return _directions[0].tag ? _directions[0].tag->GetVisibility() : 0;
}
