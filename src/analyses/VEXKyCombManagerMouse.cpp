/*
 * Finds the tooth under the mouse, marks it and serves the contextual menu. CallbackMove brings
 * the picked point into the coordinates of the teeth, FindTooth measures it against each tooth at
 * its drawn length, and Mark keeps the result, even while there is no comb to show it. The foot
 * stays in _lastHit, where the menu's first item finds it. The combs share _PreviousActivatedComb,
 * so a move on one takes the mark from the one before.
 */
#include "VEXCompanion.h"
#include "VEXDlgPushItem.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXGraphicWindow.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKy3DManipulator.h"
#include "VEXKyCombManager.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyOpenedMenu.h"
#include "VEXKyScreenFrame.h"
#include "VEXMathLine.h"
#include "VEXMouseEvent.h"
#include "VEXScopeExit.h"
#include "VEXViewer.h"

void VEXKyCombManager::CreateManipulator() {
  if (!_bag || _manipulator)
    return;
  constexpr auto still = VEX3DManipulator::NoManipulation;
  _manipulator = new VEXKy3DManipulator(this, "_Manipulator", _bag, still, still);
  AddAnalyseNotificationCB(_manipulator, VEXManipulator::GetVEXMove(), &VEXKyCombManager::CallbackMove);
  AddAnalyseNotificationCB(_manipulator, VEXManipulator::GetVEXContext(), &VEXKyCombManager::CallbackContextualMenu);
}

// The tooth that is analysed

void VEXKyCombManager::Mark(const Analysed& analysed, int sign) {
  _analysed = analysed;
  if (_comb) {
    // Old texts are worked out first, so that the comb's values are up to date when the tooth is
    // marked.
    _rep->WriteTexts();
    _comb->AnalysePoint(analysed.foot, analysed.tip, analysed.colours, sign);
  }
  Redraw();
}

void VEXKyCombManager::AnalysePoint(VEXMathPoint& foot, VEXMathPoint& tip, unsigned int* colours, int sign) {
  Mark({foot, tip, colours}, sign);
}

void VEXKyCombManager::AnalysePoint(int tooth) {
  // A rejected index leaves the former mark, _current and _lastHit as they were.
  if (!HasTooth(tooth))
    return;
  Analysed analysed{};
  _feet->GetPoint(tooth, analysed.foot);
  _tips->GetPoint(tooth, analysed.tip);
  _current = tooth;
  _lastHit = analysed.foot;
  Mark(analysed, _signs && tooth < _signs->GetNumberOfLongs() ? _signs->GetLong(tooth) : 1);
}

void VEXKyCombManager::RemoveAnalysePoint() {
  if (!_analysed)
    return;
  _analysed.reset();
  if (_comb)
    _comb->RemoveAnalysePoint();
  Redraw();
}

// Under the mouse

void VEXKyCombManager::CallbackMove(VEXCommand* sender, VEXNotification* notification, void*) {
  const auto picked = VEXGetCompanion<VEXGraphicElementIntersection>(sender, notification);
  if (!_feet || !_tips || !picked)
    return;
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(sender, notification);
  _viewer = mouse && mouse->GetWindow() ? mouse->GetWindow()->GetViewer() : nullptr;
  // The viewer of the event holds just for this call; later GetViewer falls back to the current
  // one.
  const VEXScopeExit leave([this] { _viewer = nullptr; });
  VEXMathPoint at = picked->GetIntersectionPoint();
  // The pick lies in the scene and the teeth in the part. With a place shifted by 10 along x, a
  // pick at x = 12 becomes 2, and only then is the positioning applied.
  if (const VEXMathTransformation place = GetPlace(); !place.IsIdentity())
    at = place.GetInverse() * at;
  if (!_positioning.IsIdentity())
    at = _positioning * at;
  AnalysePoint(FindTooth(at));
  GetCallbackManager()->DispatchCallbacks(ANALYSE_POINT());
  if (_PreviousActivatedComb && _PreviousActivatedComb != this)
    _PreviousActivatedComb->RemoveAnalysePoint();
  _PreviousActivatedComb = this;
  UpdateVisu();
}

int VEXKyCombManager::FindTooth(const VEXMathPoint& picked) {
  const VEXKyToothScale scale = GetToothScale();
  // One pixel is the limit, so -1 comes back if no tooth is nearer. The loop runs downwards with a
  // strict comparison: if teeth 3 and 7 are equally near, 7 is met first and kept.
  double nearest = GetPixel();
  int found = -1;
  VEXMathPoint foot, tip;
  for (int i = _feet->GetNumberOfPoints() - 1; i >= 0; --i) {
    _feet->GetPoint(i, foot);
    _tips->GetPoint(i, tip);
    if (const double distance = MeasureToTooth(foot, tip, picked, scale); distance < nearest) {
      nearest = distance;
      found = i;
    }
  }
  return found;
}

VEXKyToothScale VEXKyCombManager::GetToothScale() {
  // A negative length turns the teeth to the other side. A reference of 0 allows no automatic
  // scale, so the fixed one is used.
  const double length = Has(VEXKyCombAutomaticScale) && GetReference() != 0 ? GetPixelFromModelRatio() : _scale;
  return {Has(VEXKyCombReversed) ? -length : length, _logMode != 0};
}

double VEXKyCombManager::MeasureToTooth(const VEXMathPoint& foot, const VEXMathPoint& tip, const VEXMathPoint& from,
                                        const VEXKyToothScale& scale) {
  VEXMathVector tooth = scale.GetDrawn(tip - foot);
  if (const VEX3DViewpoint* view = GetViewpoint(); view && view->GetStretchRatio() != 1)
    tooth = VEXKyScreenFrame(*view->Under(GetPlace()), VEXMathPointf(), 1).Squeeze(VEXMathVectorf(tooth));
  const VEXMathLine line = VEXMathLine::WithStep(foot, tooth);
  // Clamping measures to the tooth and not to its endless line. For a tooth from (0, 0) to (10, 0)
  // and a point (13, 4), the parameter 1.3 becomes 1 and the distance is 5.
  return from.DistanceTo(line.EvalPoint(std::clamp(line.GetParam(from), 0.0, 1.0)));
}

unsigned char VEXKyCombManager::IsCursorOnCurrentCombSpike(VEXMathPoint& foot, VEXMathPoint& tip, VEXMathPoint& cursor,
                                                           double ratio) {
  const double length = Has(VEXKyCombReversed) ? -ratio : ratio;
  return MeasureToTooth(foot, tip, cursor, {length, _logMode != 0}) <= GetPixel();
}

VEXViewer* VEXKyCombManager::GetViewer() const { return _viewer ? _viewer : VEXViewer::GetCurrentViewer(); }

VEX3DViewpoint* VEXKyCombManager::GetViewpoint() const {
  VEXViewer* viewer = GetViewer();
  return viewer ? viewer->GetMain3DViewpoint() : nullptr;
}

double VEXKyCombManager::GetPixel() const {
  const VEX3DViewpoint* view = GetViewpoint();
  return view ? view->ComputePixelSize(GetViewer()->GetMMInSupportUnit()) : 1;
}

float VEXKyCombManager::GetPixelFromModelRatio() {
  if (!GetViewpoint() || GetReference() == 0)
    return 1;
  float width, height;
  GetViewer()->GetGraphicSize(width, height);
  // The smaller side of the window in model units is what the reference must fit: 800 by 600
  // pixels of size 0.5 give 300.
  return static_cast<float>(VEXKyToothScale::Fit(GetReference(), _logMode != 0, std::min(width, height) * GetPixel()));
}

// Points on the curve

void VEXKyCombManager::DropPoint(const VEXMathPoint& point) {
  if (const auto factory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr)))
    factory->CreatePoint(point);
}

void VEXKyCombManager::CreatePoint(int tooth) {
  if (!HasTooth(tooth))
    return;
  VEXMathPoint foot;
  _feet->GetPoint(tooth, foot);
  DropPoint(foot);
}

int VEXKyCombManager::AddContextualMenuText(VEXUnicodeString& text, int flag) {
  _menu.push_back({text, flag});
  // Counts from 0, whereas _item and the menu positions count from 1: the first text returns 0 and
  // is reported as 1.
  return static_cast<int>(_menu.size()) - 1;
}

void VEXKyCombManager::ResetContextualMenuText() { _menu.clear(); }

/// A text may be two items: one for all labelled combs and one for those that are asked for by their state.
int VEXKyCombManager::CountItems(int position, const MenuText& item) const {
  if (item.flag < 0)
    return 0;
  constexpr unsigned minima = VEXKyCombLocalMinima | VEXKyCombGlobalMinimum,
                     maxima = VEXKyCombLocalMaxima | VEXKyCombGlobalMaximum;
  const bool hasMinima = (_state & minima) == minima, hasMaxima = (_state & maxima) == maxima;
  // Both bits of a pair must be set. Position 2 answers to either pair, 3, 5 and 7 to the minima,
  // 4, 6 and 8 to the maxima, the others to none. With a positive flag, position 2 and both minima
  // bits the result is 1 + 1 = 2.
  const bool isAskedFor = position == 2  ? hasMinima || hasMaxima
                          : position > 8 ? false
                          : position % 2 ? hasMinima && position > 1
                                         : hasMaxima;
  return (item.flag > 0 || Has(VEXKyCombGlobalExtremes | VEXKyCombLocalExtremes)) + isAskedFor;
}

void VEXKyCombManager::CallbackContextualMenu(VEXCommand*, VEXNotification* notification, void*) {
  VEXDlgContextualMenu* menu = VEXKyGetOpenedMenu(notification);
  _item = -1;
  if (!menu)
    return;
  for (int position = 1; position <= static_cast<int>(_menu.size()); ++position) {
    const MenuText& entry = _menu[position - 1];
    for (int i = CountItems(position, entry); i > 0; --i) {
      auto* item = new VEXDlgPushItem(menu, VEXString("CombPushItem") + VEXString(position));
      item->SetTitle(entry.text);
      item->SetFather(this);
      if (entry.text == _dropInflections && !Has(VEXKyCombInPlane))
        item->SetSensitivity(VEXDlgDisable);
      // The position travels as the callback's data, so two items of one text report the same
      // number.
      AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(),
                               &VEXKyCombManager::CallbackContextualMenuSelected, VEXDataOfInt(position));
    }
  }
}

void VEXKyCombManager::CallbackContextualMenuSelected(VEXCommand*, VEXNotification*, void* position) {
  _item = VEXIntOfData(position);
  if (_item == 1) {
    if (_lastHit)
      DropPoint(*_lastHit);
    else
      CreatePoint(0);
  }
  GetCallbackManager()->DispatchCallbacks(CONTEXTUAL_MENU_SELECTED());
}
