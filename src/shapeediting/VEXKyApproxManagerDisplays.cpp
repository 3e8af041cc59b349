/*
 * Keeps the view and the texts in step with the results: pieces of the curves and surfaces,
 * control points, distances and radii. The segment displays and the measures belong to the
 * elements, while _displays holds just the control points and aids, which are thrown away and
 * rebuilt as a whole. GetSegmentMode works out a set of flags and SetSegmentMode hands it to the
 * segment displays there are. The results have to be measured before the deviations are shown, as
 * FindWorst compares the stored numbers.
 */
#include <algorithm>

#include "VEX3DBagRep.h"
#include "VEXKyApproxManager.h"
#include "VEXKyApproxManagerDialog.h"
#include "VEXKyApproxManagerParts.h"
#include "VEXKyControlPointsRep.h"
#include "VEXKyElementCells.h"
#include "VEXKyMultiSegmentBodyRep.h"
#include "VEXKyPassingAids.h"
#include "VEXKyShowInPart.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUnitServices.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"

/// Where the part is seen.
VEXKy3DISO_var VEXKyApproxManager::Show(VEX3DRep* rep) const {
  rep->SetPickMode(1);
  VEXKyShowInPart(rep);
  const auto shown = VEXKy3DISO_var::Take(new VEXKy3DISO(rep));
  if (_interactiveSet)
    _interactiveSet->AddElement(shown);
  return shown;
}

void VEXKyApproxManager::RemoveDisplays() {
  // The list is emptied before the loop starts, so a second call finds nothing to remove.
  for (const VEXKy3DISO_var& shown : std::exchange(_displays, {}))
    if (_interactiveSet)
      _interactiveSet->RemoveElement(shown);
}

// The pieces of the results

void VEXKyApproxManager::SetSegmentMode(int mode) const {
  for (const Element& element : _elements) {
    if (!element.segments)
      continue;
    // The cast holds because Convert puts no other kind of representation into segments.
    static_cast<VEXKyMultiSegmentBodyRep*>(element.segments->GetRep())->SetMode(mode);
    if (_interactiveSet)
      _interactiveSet->UpdateElement(element.segments);
  }
}

/// With the orders and numbers of segments in words: outside the borders of one that stands alone, unless the tags are
/// there.
int VEXKyApproxManager::GetSegmentMode(bool isAlone) const {
  constexpr int pieces = 4, words = 8, outside = 64;
  // Without information the mode is 4. With it, 4 + 8 = 12, and for one that stands alone without
  // tags 4 + 8 + 64 = 76.
  return pieces | (_showsInformation ? words | (isAlone && !AreTagsShown() ? outside : 0) : 0);
}

bool VEXKyApproxManager::HasOneSegmentDisplay() const {
  // Counts displays, not elements: of three elements with one display between them, that one
  // stands alone.
  return std::ranges::count_if(_elements, [](const Element& element) { return element.segments != nullptr; }) == 1;
}

// Control points and other aids

void VEXKyApproxManager::ShowControlPoints() {
  std::vector<unsigned char> spared;
  for (const Element& element : _elements)
    spared.push_back(IsSpared(element));
  ControlPointsVisu(spared.data());
}

void VEXKyApproxManager::ControlPointsVisu(unsigned char* filter) {
  // Comes before the test, so that switching the option off clears the view.
  RemoveDisplays();
  if (!_showsControlPoints || !_hasResults)
    return;
  // Without settings this stays 1 and the control points are drawn.
  int hasNet = 1;
  if (_settings)
    _settings->GetFurtiveDisplayCPMode(hasNet);
  for (std::size_t i = 0; i < _elements.size(); ++i) {
    VEXBody* const result = _elements[i].result;
    // The filter runs parallel to the elements, and a nonzero entry hides that one. Without a
    // filter none is hidden on its account.
    if (!result || IsLeftAlone(_elements[i]) || (filter && filter[i]))
      continue;
    auto* bag = new VEX3DBagRep;
    if (hasNet == 1)
      bag->AddChild(new VEXKyControlPointsRep(VEXKyCarrierOf(VEXKyFirstCell(result)), VEXSymbolPoint, 1));
    VEXKyAddPassingAids(_settings, result, bag, bag, bag);
    _displays.push_back(Show(bag));
  }
}

// How far and how the results bend away

/// Of two that stray as far, the later one.
VEXKyApproxManager::Element* VEXKyApproxManager::FindWorst() {
  Element* worst = nullptr;
  for (Element& element : _elements)
    if (!element.hasFailed && (!worst || element.deviation >= worst->deviation))
      worst = &element;
  return worst;
}

void VEXKyApproxManager::ShowDeviations() {
  if (!_dialog || !_factory)
    return;
  // Half a resolution of slack, as in ShowOutcome: with a tolerance of 0.01 and a resolution of
  // 0.001, a deviation of 0.0104 still passes and 0.0106 is shown.
  const double tolerance = _dialog->GetTolerSpinnerValue(), most = tolerance + 0.5 * _factory->GetResolution();
  for (const Element& element : _elements) {
    if (!element.measure)
      continue;
    if (_showsInformation && element.deviation > most)
      element.measure->Show(0);
    else
      element.measure->Hide(0);
  }
  // The colour picks one out of several, so a single element keeps its own.
  if (const Element* worst = FindWorst();
      _elements.size() > 1 && worst && worst->measure && worst->deviation > tolerance)
    worst->measure->SetColor(VEXPalette::Words);
}

void VEXKyApproxManager::InformationCheckModified(VEXCommand*, VEXNotification*, void*) {
  if (!_dialog || _dialog->GetCheckSender() != VEXKyApproxManagerDialog::InformationCheck)
    return;
  _showsInformation = _dialog->GetInformationCheckState() == VEXDlgCheck;
  SetVisibility(Shown, 0);
  // While the order tag is visible the segments go without words, and switching the information on
  // must not bring them back.
  if (!_showsInformation || !_orderTag || !_orderTag->GetVisibility())
    SetSegmentMode(GetSegmentMode(HasOneSegmentDisplay()));
  ShowDeviations();
  _dialog->CheckSenderReinit();
}

/// A curve that turns to the other side is straight in between, and may bend more there than on the side it began with.
int VEXKyApproxManager::GetCurvature(VEXBody* body, double& minCurvature, double& maxCurvature,
                                     VEXUnicodeString& minRadiusText, VEXUnicodeString& maxRadiusText) {
  double low = 0, high = 0;
  const int done = GetCurvatures(body, low, high);
  if (!done)
    return 0;
  maxCurvature = std::max(std::abs(low), std::abs(high));
  // The two ends have signs. From -0.5 to 0.2 the greatest bend is 0.5, a radius of 2, and the
  // least is 0, an infinite radius. From 0.2 to 0.5 the least is 0.2, a radius of 5.
  minCurvature = low * high < 0 ? 0 : std::min(std::abs(low), std::abs(high));
  const auto write = [&](double curvature, VEXUnicodeString& text) {
    // Also keeps a curvature of 0 away from the division below.
    if (curvature <= (_factory ? 1 / _factory->GetInfinite() : 0))
      text = VEXMsgCatalog::BuildMessage("VEXKyApproxManagerDialog", "INFINITE", "infinite");
    else
      GetLengthInCurrentUnit(1 / curvature, text, VEXKyWithoutUnitSuffix);
  };
  // The texts cross over: the greatest curvature gives the smallest radius.
  write(maxCurvature, minRadiusText);
  write(minCurvature, maxRadiusText);
  return done;
}
