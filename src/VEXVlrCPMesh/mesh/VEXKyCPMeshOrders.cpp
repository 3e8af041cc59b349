// Orders and continuities of a mesh: its tags, and the items of its menu.

#include "VEXDlgContextualMenu.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXDlgSubMenu.h"
#include "VEXKyCPMesh.h"
#include "VEXKyCPServices.h"
#include "VEXKyCPText.h"
#include "VEXKyDegreeModifServices.h"

namespace {

// An order is a positive number, so the actions keep to zero and below, and a single integer of
// callback data can carry either.
enum OrderAction { Changed = 0, Increase = -1, Decrease = -2 }; // any other number: the order itself

constexpr int none = -1; // of continuities; the tags count from 0

/// What an order menu must know of a shape in U and V.
struct Orders {
  explicit Orders(const VEXKyOrderManipulator& tags) {
    VEXGeometry* geometry = tags.GetGeometry();
    VEXKyDegreeModifServices::GetGeometryType(geometry, type);
    VEXKyDegreeModifServices::GetUVParameters(geometry, points[0], degrees[0], arcs[0], points[1], degrees[1], arcs[1]);
    VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
    const int maxOrder = settings ? settings->GetMaxOrderValue() : 16;
    upper[0] = upper[1] = maxOrder;
    VEXKyDegreeModifServices::GetUVMinMax(maxOrder, points[0], degrees[0], arcs[0], lowest[0], upper[0], points[1],
                                          degrees[1], arcs[1], lowest[1], upper[1]);
  }
  VEXUnicodeString GetShortText(int i) const {
    VEXUnicodeString text;
    VEXKyDegreeModifServices::GetShortMessage(type, i == 0, points[i], degrees[i], arcs[i], degrees[i], text);
    return text;
  }

  VEXKyGeomType type = VEXKyNoGeomType;
  int points[2] = {}, degrees[2] = {}, arcs[2] = {}, lowest[2] = {1, 1}, upper[2] = {};
};

} // namespace

// Orders

HRESULT VEXKyCPMesh::GetOrderValues(int& u, int& v) const {
  if (!_orders)
    return E_FAIL;
  // The tags hold degrees, while the mesh answers in orders, which are one higher: degree 3 is
  // order 4. SetOrderValues takes the one off again.
  _orders->GetDegrees(u, v);
  ++u, ++v;
  return S_OK;
}

HRESULT VEXKyCPMesh::SetOrderValues(int u, int v) {
  if (!_orders)
    return E_FAIL;
  _orders->SetSelectedOrders(u - 1, v - 1);
  return S_OK;
}

void VEXKyCPMesh::ModifyOrder(VEXCommand*, VEXNotification* notification, void* data) {
  const int what = VEXIntOfData(data);
  SetPTShowMode(0);
  // A menu item ends in this branch: it only hands new degrees to the tags. The rest of the method
  // is for Changed, when the support already has its new order and the mesh must follow.
  if (what != Changed) {
    if (!_orders)
      return;
    int degrees[2];
    _orders->GetDegrees(degrees[0], degrees[1]);
    // A picked row changes U, a picked column V, and a point both. A grid of one column counts as
    // a curve, whose U changes whatever is picked.
    const bool isCurve = _grid.GetNbColumns() == 1, isAffected[] = {isCurve || _lineKind != Column, _lineKind != Row};
    // From degree 3, Increase gives 4 and Decrease 2, while the item for order 6 gives degree 5
    // whatever was there before.
    for (int i = 0; i < 2; ++i)
      if (isAffected[i])
        degrees[i] = what == Increase ? degrees[i] + 1 : what == Decrease ? degrees[i] - 1 : what - 1;
    return _orders->SetSelectedOrders(degrees[0], degrees[1]);
  }
  // The mesh takes its points back from the support before the father is told, so that the father
  // finds the new grid. If the support can't be decoded the old grid stays, but the selection is
  // still emptied and the notification still sent.
  VEXISpecObject_var feature;
  VEXMathGridOfPoints grid;
  if (_orders && SUCCEEDED(_orders->GetSupport(feature)) &&
      SUCCEEDED(VEXKyCPServices::DecodeSpecGrid(feature, grid, 1, 1)))
    SetPosition(grid);
  SetPTFreezeMode(0);
  if (_selection) {
    _selection->Empty();
    SetSelection(VEXVar(_selection));
  }
  SendNotification(GetFather(), notification);
}

// Continuities

HRESULT VEXKyCPMesh::GetContinuityValues(int& a, int& b, int& c, int& d) const {
  if (!_continuities)
    return E_FAIL;
  _continuities->GetContinuities(a, b, c, d);
  // The tags' 1 to 4 become 0 to 3, and any other value becomes none. SetContinuityValues goes the
  // opposite way: 2 is stored as 3, and none or a value such as 7 as 0.
  for (int* value : {&a, &b, &c, &d})
    *value = *value >= 1 && *value <= 4 ? *value - 1 : none;
  return S_OK;
}

HRESULT VEXKyCPMesh::SetContinuityValues(int a, int b, int c, int d, int silent) {
  if (!_continuities)
    return E_FAIL;
  const auto toTag = [](int value) { return value >= 0 && value <= 3 ? value + 1 : 0; };
  _continuities->SetContinuities(toTag(a), toTag(b), toTag(c), toTag(d), 1);
  // Both ways hand the continuities to the order tags; only a value other than 1 tells the father
  // as well.
  if (silent == 1)
    KeepContinuitiesAtEnds();
  else
    ModifyContinuity(nullptr, GetContinuityNotification(), nullptr);
  return S_OK;
}

void VEXKyCPMesh::SetMaximumContinuities(int a, int b, int c, int d) {
  if (_continuities)
    _continuities->SetMaximumContinuities(a, b, c, d);
}

void VEXKyCPMesh::SetMinimumContinuities(int a, int b, int c, int d) {
  if (_continuities)
    _continuities->SetMinimumContinuities(a, b, c, d);
}

/// Another order keeps them.
void VEXKyCPMesh::KeepContinuitiesAtEnds() const {
  int a = 0, b = 0, c = 0, d = 0;
  // Without continuity tags GetContinuityValues fails, and the order tags keep what they were last
  // given.
  if (_orders && SUCCEEDED(GetContinuityValues(a, b, c, d)))
    _orders->SetContinuityAtEnds(a, b, c, d);
}

void VEXKyCPMesh::ModifyContinuity(VEXCommand* sender, VEXNotification* notification, void*) {
  // This comes before the notification, so that a father who changes the order in answer already
  // works with the new continuities.
  KeepContinuitiesAtEnds();
  // A notification of another type, or none at all, is passed on without a sender.
  if (auto* modified = dynamic_cast<VEXKyContinuityModifNotification*>(notification))
    modified->SetSender(sender);
  SendNotification(GetFather(), notification);
}

// The menu

void VEXKyCPMesh::TellResetReference(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _resetReference);
}

HRESULT VEXKyCPMesh::CustomizeContextualMenu(VEXDlgContextualMenu* menu) {
  if (!IsEnabled() || !menu)
    return E_FAIL;
  VEXKySetOfPTs::CustomizeContextualMenu(menu);
  new VEXDlgSeparatorItem(menu, "ResetRefSaparator");
  auto* reset = new VEXDlgPushItem(menu, "ResetPushItem");
  reset->SetTitle(VEXKyCPText("ResetPushItem.Title"));
  reset->SetFather(this);
  AddAnalyseNotificationCB(reset, reset->GetMenuIActivateNotification(), &VEXKyCPMesh::TellResetReference);
  if (_orders && _showOrderTags)
    AddOrderItems(menu);
  return S_OK;
}

/// Of the direction that was picked. A point has both, as long as these have but one arc.
void VEXKyCPMesh::AddOrderItems(VEXDlgContextualMenu* menu) {
  const Orders orders(*_orders);
  const bool isCurve = _grid.GetNbColumns() == 1;
  if (!isCurve && _lineKind == Point && (orders.arcs[0] != 1 || orders.arcs[1] != 1))
    return;
  // Index 0 is U and 1 is V. For a point on a surface this is U, whose range and texts then serve
  // for both directions.
  const int which = !isCurve && _lineKind == Column;
  // The lowest value is a degree and the upper one an order, so the items run from lowest + 1 to
  // upper. With 1 and 6 there are five, for the orders 2 to 6, which ModifyOrder turns into the
  // degrees 1 to 5.
  const int count = orders.upper[which] - orders.lowest[which];
  if (count <= 0)
    return;
  new VEXDlgSeparatorItem(menu, "OrderSaparator");
  auto* items = new VEXDlgSubMenu(menu, "OrderSubMenu");
  VEXUnicodeString title = VEXKyCPText("OrderSubMenu.Title") + "  " + orders.GetShortText(which);
  if (!isCurve && _lineKind == Point)
    title = title + " " + orders.GetShortText(1);
  items->SetTitle(title);
  // The number given here comes back as the data of ModifyOrder, which tells an action from an
  // order by its value.
  const auto add = [&](const VEXString& name, const VEXUnicodeString& text, int what) {
    auto* item = new VEXDlgPushItem(items, name);
    item->SetTitle(text);
    item->SetFather(this);
    AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(), &VEXKyCPMesh::ModifyOrder, VEXDataOfInt(what));
  };
  add("OrderIncrease", VEXKyCPText("OrderSubMenu.OrderIncrease.Title"), Increase);
  add("OrderDecrease", VEXKyCPText("OrderSubMenu.OrderDecrease.Title"), Decrease);
  // Both arrays need room for exactly the count that is passed along with them, since only bare
  // pointers are handed over.
  std::vector<VEXUnicodeString> texts(count), shortTexts(count);
  VEXKyDegreeModifServices::GetOrderMessages(orders.type, which == 0, orders.points[which], orders.degrees[which],
                                             orders.arcs[which], orders.lowest[which], orders.upper[which], count,
                                             texts.data(), shortTexts.data(), 0, 0);
  for (int i = 0; i < count; ++i)
    add(VEXString(i), texts[i], orders.lowest[which] + i + 1);
}
