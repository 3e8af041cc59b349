/*
 * Keeps one bag of display representations for each followed feature under a common root and
 * brings it up to date as features and settings change. _shown runs parallel to the base's list of
 * features: LocateSpec gives a position counted from 1, and the entry is found at that position
 * less one. Build makes the bags of one feature, and ManageHideShow afterwards switches them on or
 * off and updates the interactive set. Build leaves the bags empty while the display is hidden, so
 * a changed setting has to build all of them again, as ManageDashboard does.
 */
#include "VEXKyControlPointsDisplayManager.h"

#include <algorithm>

#include "VEXEdgeCurve.h"
#include "VEXKyControlPointsRep.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGeomFilter.h"
#include "VEXKyMultiSegmentBodyRep.h"
#include "VEXKyPassingAids.h"
#include "VEXKyShowInPart.h"
#include "VEXKyStillThere.h"
#include "VEXNurbs.h"
#include "VEXPalette.h"
#include "VEXTemporary.h"

namespace {

constexpr int controlPointsShown = 0x10; // setting of the dashboard
// A mask of 1 + 2 + 4; ManageSpecModification tests the 4 to tell a deletion from the rest.
constexpr int allOfFeature = 7;          // modified, undone or redone, deleted
constexpr int segmentMode = 48;

using Settings = VEXKyGlobalUserSettings;

// Needs settings that aren't null. A getter that writes nothing reads as 0, which ManageHideShow
// takes as "don't show".
int Read(Settings* settings, HRESULT (Settings::*getter)(int&)) {
  int value = 0;
  (settings->*getter)(value);
  return value;
}

/// A body whose geometry ends where it ends; null when it is so already.
VEXTemporary<VEXBody> CutBack(VEXBody* body) {
  VEXBody* cut = nullptr;
  VEXKyGeomFilter filter(body->GetContainer(), nullptr);
  if (body->GetContainer() && filter.IsExtrapolated(body, nullptr, nullptr) &&
      SUCCEEDED(filter.SetBody(body, nullptr)) && SUCCEEDED(filter.Run()))
    filter.GetFilteredBody(cut);
  return VEXTemporary<VEXBody>(cut);
}

// A face gives its surface when that is a NURBS, an edge the first NURBS curve or PNurbs among its
// curves. Null means that the cell has no control points to show.
VEXGeometry* FindSpline(VEXCell* cell) {
  if (const auto* face = dynamic_cast<VEXFace*>(cell))
    return dynamic_cast<VEXNurbsSurface*>(face->GetSurface());
  const auto* edge = dynamic_cast<VEXEdge*>(cell);
  VEXEdgeCurve* const curves = edge ? edge->GetCurve() : nullptr;
  for (VEXCurve* curve = curves ? curves->GetNext() : nullptr; curve; curve = curves->GetNext(curve))
    if (dynamic_cast<VEXNurbsCurve*>(curve) || dynamic_cast<VEXPNurbs*>(curve))
      return curve;
  return nullptr;
}

} // namespace

VEXKyControlPointsDisplayManager::VEXKyControlPointsDisplayManager(VEXCommand* father)
    : VEXClass(father, "VEXKyControlPointsDisplayManager", 0) {
  Init();
}

VEXKyControlPointsDisplayManager::~VEXKyControlPointsDisplayManager() { Clean(); }

void VEXKyControlPointsDisplayManager::Init() {
  VEXKyBaseComponent::Init();
  _segmentLook.SetColor(VEXPalette::LightGrey);
  // Without an interactive set _main stays null, which is what the other methods test before they
  // add or show anything. While a display exists, another call makes no second root.
  if (!_displayed && _InteractiveSet) {
    _main = new VEX3DBagRep;
    _main->SetPickMode(1);
    _displayed = VEXKy3DISO_var::Take(new VEXKy3DISO(_main));
    _InteractiveSet->AddElement(_displayed);
  }
  SetDashboardReaction(controlPointsShown);
}

void VEXKyControlPointsDisplayManager::Clean() {
  if (_displayed) {
    // The element leaves the set before its root is destroyed. The pointers are emptied
    // afterwards, so a second call passes over this block.
    if (_InteractiveSet)
      _InteractiveSet->RemoveElement(_displayed);
    _main->Destroy();
  }
  _displayed = nullptr;
  _main = nullptr;
  _shown.clear();
  VEXKyBaseComponent::Clean();
}

// The features

void VEXKyControlPointsDisplayManager::AddSpecToDisplay(const VEXISpecObject_var& feature) {
  int position = 0;
  LocateSpec(feature, position);
  // A position above 0 means that the feature is followed already, so adding it twice gives one
  // bag.
  if (!feature || position > 0 || !_main)
    return;
  AddSpecReaction(feature, allOfFeature);
  _shown.push_back(Build(feature));
  ManageHideShow();
}

void VEXKyControlPointsDisplayManager::RemoveSpecToDisplay(const VEXISpecObject_var& feature) {
  int position = 0;
  LocateSpec(feature, position);
  // The upper bound keeps the index inside _shown when a feature is followed but has no entry.
  if (position < 1 || position > static_cast<int>(_shown.size()))
    return;
  // The position was looked up before this, while the feature was still followed. Its entry goes
  // too, so that later features still match theirs.
  RemoveSpecReaction(feature);
  _shown[static_cast<std::size_t>(position) - 1].whole->Destroy();
  _shown.erase(_shown.begin() + position - 1);
  _InteractiveSet->UpdateElement(_displayed);
}

void VEXKyControlPointsDisplayManager::ManageSpecModification(const VEXISpecObject_var& feature, int what) {
  int position = 0;
  LocateSpec(feature, position);
  if (position < 1 || position > static_cast<int>(_shown.size()))
    return;
  Shown& shown = _shown[static_cast<std::size_t>(position) - 1];
  shown.whole->Destroy();
  // Replaced in place, so the order stays. With what = 4 Build gets no feature and returns empty
  // bags, which hold the place until a later call with the same feature fills them.
  shown = Build(what & 4 ? VEXISpecObject_var() : feature); // one that is deleted may come back
  ManageHideShow();
}

void VEXKyControlPointsDisplayManager::ManageDashboard(unsigned char) {
  if (!_main)
    return;
  for (const Shown& shown : _shown)
    shown.whole->Destroy();
  _shown.clear();
  // The entries are made again in the order of _Specs, which counts from 1, so that position n is
  // _shown[n - 1] once more.
  for (int i = 1; i <= _Specs.Size(); ++i)
    _shown.push_back(Build(VEXISpecObject_var(_Specs[i])));
  ManageHideShow();
}

// What is shown

/// Nothing of a feature that isn't there, nor while all is hidden: the setting that shows it has it built.
VEXKyControlPointsDisplayManager::Shown
VEXKyControlPointsDisplayManager::Build(const VEXISpecObject_var& feature) const {
  Shown shown;
  // The bag of the whole has to come first, since the others become its children. All six are made
  // before any early return, so Destroy and SetShowMode never meet a null bag here.
  for (auto* bag : {&shown.whole, &shown.controlPoints, &shown.segments, &shown.freeBorders, &shown.segmentation,
                    &shown.isoCurves}) {
    *bag = new VEX3DBagRep;
    (bag == &shown.whole ? _main : shown.whole)->AddChild(*bag);
  }
  // Starts at 0 because GetVisibilityStatus writes nothing when there are no settings; the display
  // then counts as hidden.
  unsigned char visible = 0;
  GetVisibilityStatus(visible);
  if (!visible || !VEXKyIsFeatureStillThere(feature) || FAILED(GetBodyFromSpec(feature, shown.body)) || !shown.body)
    return shown;
  // The reps below read the body that was cut back, so they show no geometry beyond its borders.
  const VEXTemporary<VEXBody> cut = CutBack(shown.body);
  if (cut)
    shown.body = static_cast<VEXBody*>(cut);
  if (_dressUpType & VEXKyDressUpControlPoints)
    AddControlPoints(shown.body, shown.controlPoints);
  if (_dressUpType & VEXKyDressUpSegments) {
    auto* segments = new VEXKyMultiSegmentBodyRep(shown.body, segmentMode, 1);
    segments->SetGraphicAttributeSet(_segmentLook);
    shown.segments->AddChild(segments);
  }
  VEXKyAddPassingAids(_Settings, shown.body, shown.freeBorders, shown.segmentation, shown.isoCurves);
  return shown;
}

void VEXKyControlPointsDisplayManager::AddControlPoints(VEXBody* body, VEX3DBagRep* bag) {
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, 2);
  // Edges count only when there is no face at all: a body with one planar face and ten spline
  // edges shows no control points.
  if (cells.Size() == 0)
    body->GetAllCells(cells, 1);
  std::vector<VEXGeometry*> splines;
  // Several cells may lie on the same spline; it gets one rep, not one for each cell.
  for (VEXCell* cell : cells)
    if (VEXGeometry* spline = FindSpline(cell); spline && std::ranges::find(splines, spline) == splines.end()) {
      splines.push_back(spline);
      bag->AddChild(new VEXKyControlPointsRep(spline, VEXSymbolPoint, 1));
    }
}

// Shown or not

HRESULT VEXKyControlPointsDisplayManager::GetVisibilityStatus(unsigned char& visible) const {
  if (!_Settings)
    return E_FAIL;
  visible = static_cast<Settings*>(_Settings)->GetControlPointShowMode() != 0;
  return S_OK;
}

void VEXKyControlPointsDisplayManager::ManageHideShow() {
  if (!_main)
    return;
  unsigned char visible = 0;
  GetVisibilityStatus(visible);
  // A show mode of 1 hides, hence each negation: a setting of 1 gives !1 = 0 and the bag is seen.
  // The bag of the segments has no setting here and follows the root.
  _main->SetShowMode(!visible);
  if (visible)
    for (const Shown& shown : _shown) {
      shown.controlPoints->SetShowMode(!Read(_Settings, &Settings::GetFurtiveDisplayCPMode));
      shown.freeBorders->SetShowMode(!Read(_Settings, &Settings::GetDisplayFreeBordersMode));
      shown.segmentation->SetShowMode(!Read(_Settings, &Settings::GetFurtiveDisplaySegmentationMode));
      shown.isoCurves->SetShowMode(!Read(_Settings, &Settings::GetFurtiveDisplayIsoCurvesMode));
    }
  VEXKyShowInPart(_main);
  _InteractiveSet->UpdateElement(_displayed);
}
