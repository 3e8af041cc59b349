/*
 * Keeps the elements of a conversion together with their results, visuals and tags, and takes them
 * down again. SetElementsToConvert clears the former state and builds one element for each body,
 * while the tags of all cells stand in one flat list in the order of the elements. RemovePosition
 * takes out a single element, CleanAll takes out all of them, and CleanDependencies also closes
 * the settings and lets go of the factory. Results must be discarded while the factory is still
 * set.
 */
#include "VEXKyApproxManager.h"

#include <algorithm>

#include "VEXFrmEditor.h"
#include "VEXKyApproxManagerDialog.h"
#include "VEXKyApproxManagerParts.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyElementCells.h"
#include "VEXKyGeomFilter.h"
#include "VEXKyNotifications.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"

VEXKyApproxManager::VEXKyApproxManager(VEXCommand* father, int panelShown, VEXTopData* data)
    : VEXClass(father, "VEXKyApproxManager"), _factory(GetCurrentGeoFactory()), _data(data),
      _modified(VEXNotification_var::Take(new VEXKyApproxModifyNotification)), _keepSensitivity(VEXDlgDisable),
      _keepState(VEXDlgUncheck) {
  // Without a factory there is no dialog and no subscription.
  if (!_factory)
    return;
  _settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  if (_settings)
    _settingsEar.Open(*this, _settings, VEXKyGlobalUserSettings::ContinuityShowModification,
                      &VEXKyApproxManager::ContinuityDisplayModified);
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor())
    _interactiveSet = editor->GetISO();
  MakeDialog();
  AddNotifs();
  if (!panelShown)
    SetPanelVisibility(VEXDlgHide);
}

VEXKyApproxManager::~VEXKyApproxManager() { CleanDependencies(); }

void VEXKyApproxManager::CleanDependencies() {
  _settingsEar.Close(*this);
  // Has to come before the factory is cleared, since CleanAll discards results only while there is
  // one.
  CleanAll(1, 1);
  _factory = nullptr;
  _interactiveSet = nullptr;
}

// Elements

void VEXKyApproxManager::SetElementsToConvert(const VEXListPtrVEXBody& bodies, const VEXListPtrVEXCell& cells) {
  const std::vector<VEXBody_var> elements(bodies.begin(), bodies.end()); // they may be former results
  const VEXCell_var cell = cells[1];
  // A former result handed in as new input is detached here, or CleanAll would remove the very
  // body to be converted.
  for (Element& former : _elements)
    if (std::ranges::find(elements, former.result) != elements.end())
      former.result = nullptr; // else it would go with the others
  CleanAll(1, 0);
  if (!_factory)
    return;
  _cell = cell;
  for (VEXBody* body : elements) {
    Element& element = _elements.emplace_back();
    element.input = body;
    element.cells = VEXKyCountCells(body);
    // An extrapolated body does not count as a spline, even when it is polynomial.
    element.isSpline =
        IsANupbsBody(body, 1) && !VEXKyGeomFilter(_factory, nullptr).IsExtrapolated(body, nullptr, nullptr);
    if (!IsLeftAlone(element))
      MakeVisual(element);
    // The flat list grows by as many entries as the body has cells, so its length stays the sum of
    // the counts of all elements.
    _cells.resize(_cells.size() + static_cast<std::size_t>(element.cells));
  }
  if (_dialog)
    _isIn3D = Get3DConversionCheckState() == VEXDlgCheck;
  else
    MakeDialog();
  if (!_dialog)
    return;
  FollowOptions();
  AllowWhatElementsNeed();
  _dialog->SetVisibility(VEXDlgHide);
  _showsControlPoints = _dialog->GetControlPointsCheckState() == VEXDlgCheck;
  _isAutomatic = GetAutoCheckState() == VEXDlgCheck;
  AddNotifs();
}

VEXListPtrVEXBody VEXKyApproxManager::GetListOfBodies() const {
  VEXListPtrVEXBody bodies;
  // Results go in by the order of the elements and are not checked for null.
  for (const Element& element : _elements)
    if (_hasResults)
      bodies.Append(element.result);
  return bodies;
}

/// With all that is shown of it.
void VEXKyApproxManager::RemovePosition(int position) {
  if (position < 1 || position > static_cast<int>(_elements.size()))
    return;
  const auto element = _elements.begin() + position - 1;
  // Finds where the tags of this element begin: with 2, 3 and 1 cells, those of the third element
  // start at index 5.
  std::size_t cellsBefore = 0;
  for (auto before = _elements.begin(); before != element; ++before)
    cellsBefore += static_cast<std::size_t>(before->cells);
  // Asked before EndVisual, which clears both pointers.
  const bool isEdited = element->visual && element->visual == _edited;
  DiscardResult(*element);
  EndVisual(*element);
  EndTags(cellsBefore, static_cast<std::size_t>(element->cells));
  _elements.erase(element);
  // The cells behind have moved down to lower indices, so their tags have to be brought up to
  // date.
  for (std::size_t cell = cellsBefore; cell < _cells.size(); ++cell)
    FollowTag(cell);
  if (!_displays.empty())
    ShowControlPoints();
  if (isEdited)
    RemoveNotifs();
}

// What goes

void VEXKyApproxManager::CleanAll(int clearResults, int removeSubscriptions) {
  // Done before the elements are cleared, as they hold the only record here of which bodies are
  // results.
  if (clearResults && _factory)
    DiscardResults();
  for (Element& element : _elements)
    EndVisual(element);
  EndTags(0, _cells.size());
  EndOrderTag();
  RemoveDisplays();
  _elements.clear();
  _hasResults = false;
  _cell = nullptr;
  if (removeSubscriptions)
    RemoveNotifs();
}

void VEXKyApproxManager::DiscardResults() {
  RemoveDisplays();
  for (Element& element : _elements)
    DiscardResult(element);
  _hasResults = false;
}

/// An element that is its own result stays where it is.
void VEXKyApproxManager::DiscardResult(Element& element) {
  if (element.segments && _interactiveSet)
    _interactiveSet->RemoveElement(element.segments);
  element.segments = nullptr;
  if (element.measure)
    element.measure->Hide(0);
  // The element forgets its result first. The body itself is removed only in mode RemovedResults
  // and if it is not the input; otherwise it stays in the factory.
  const VEXBody_var result = std::exchange(element.result, nullptr);
  if (result && result != element.input && _mode == RemovedResults) {
    const VEXKyTopologicalContext context;
    VEXTopologicalOperator(_factory, context).RemoveBody(result);
  }
}

void VEXKyApproxManager::EndVisual(Element& element) {
  // Emptying the pointer first makes a second call do nothing. The callback is removed while the
  // visual is still whole, before its destruction is requested.
  const auto visual = std::exchange(element.visual, nullptr);
  if (!visual)
    return;
  RemoveAnalyseNotificationCB(visual, visual->GetEditNotif());
  visual->CleanDependencies();
  visual->RequestDelayedDestruction();
  // The edited visual is held in a second pointer, which would otherwise point to an object about
  // to go.
  if (visual == _edited)
    _edited = nullptr;
}

void VEXKyApproxManager::End(Cell& cell) {
  // The entry is reset but stays in the list, so that the indices hold until EndTags erases the
  // whole range.
  const Cell ended = std::exchange(cell, {});
  if (ended.warning) {
    ended.warning->CleanDependencies();
    ended.warning->RequestDelayedDestruction();
  }
  if (ended.tag) {
    RemoveAnalyseNotificationCB(ended.tag, ended.tag->GetContinuityModifNotification());
    ended.tag->CleanDependencies();
    ended.tag->RequestDelayedDestruction();
  }
}

// Both numbers count cells, not elements, and the range must lie within the list. The entries
// behind it move down by count.
void VEXKyApproxManager::EndTags(std::size_t from, std::size_t count) {
  const auto first = _cells.begin() + static_cast<std::ptrdiff_t>(from),
             last = first + static_cast<std::ptrdiff_t>(count);
  std::for_each(first, last, [this](Cell& cell) { End(cell); });
  _cells.erase(first, last);
}

// This tag belongs to the manager as a whole and not to a cell, so EndTags does not reach it.
void VEXKyApproxManager::EndOrderTag() {
  const auto tag = std::exchange(_orderTag, nullptr);
  if (!tag)
    return;
  RemoveAnalyseNotificationCB(tag, tag->GetDegreeModifNotification());
  tag->CleanDependencies();
  tag->RequestDelayedDestruction();
}
