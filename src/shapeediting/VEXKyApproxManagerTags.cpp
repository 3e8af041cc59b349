/*
 * Puts the marks of a conversion into the view and takes the user's answers from them: texts at
 * elements, continuity tags and warnings at cells, and one tag for the orders of a result. _cells
 * is one flat list in the order of _elements, so an element's cells are found by adding up the
 * counts before it. A changed continuity is spread over its element here, while a changed order
 * goes to the panel.
 */
#include "VEXKyApproxManager.h"
#include "VEXKyApproxManagerDialog.h"
#include "VEXKyApproxManagerParts.h"
#include "VEXKyElementCells.h"
#include "VEXNurbs.h"
#include "VEXPalette.h"

// Texts at the elements

void VEXKyApproxManager::MakeVisual(Element& element) {
  auto* visual = new VEXKyApproxManagerVisu(this, element.input);
  element.visual = visual;
  AddAnalyseNotificationCB(visual, visual->GetEditNotif(), &VEXKyApproxManager::EditModified);
}

// Positions count from 1. One outside the list, such as 0, means all elements. A spared element is
// hidden whatever the mode.
void VEXKyApproxManager::SetVisibility(VEXKyShowMode mode, int position) {
  const bool isOne = position >= 1 && position <= static_cast<int>(_elements.size());
  for (std::size_t i = 0; i < _elements.size(); ++i) {
    const Element& element = _elements[i];
    if (!element.visual || (isOne && static_cast<int>(i) != position - 1))
      continue;
    if (IsSpared(element))
      element.visual->SetVisibility(Hidden);
    else if (mode >= Shown && mode <= Hidden)
      element.visual->SetVisibility(mode);
  }
}

// Continuities at the borders of the cells

void VEXKyApproxManager::CreateContinuityTag(VEXBody* input, VEXBody* result, int cellsBefore) {
  const VEXListPtrVEXCell shown = VEXKyFacesOrEdges(result ? result : input);
  // With 3 cells before and an input of 2, _cells[3] and _cells[4] get shown[1] and shown[2], as
  // that list counts from 1. The input gives the count even when a result is shown, so further
  // cells of the result get no tag.
  const std::size_t first = static_cast<std::size_t>(std::max(cellsBefore, 0)),
                    last = std::min(first + static_cast<std::size_t>(VEXKyCountCells(input)), _cells.size());
  for (std::size_t cell = first; cell < last; ++cell) // a result may have more or fewer of them
    PlaceContinuityTag(cell, shown[static_cast<int>(cell - first) + 1]);
}

void VEXKyApproxManager::PlaceContinuityTag(std::size_t position, VEXCell* on) {
  Cell& cell = _cells[position];
  auto* face = dynamic_cast<VEXFace*>(on);
  auto* edge = dynamic_cast<VEXEdge*>(on);
  VEXGeometry* geometry = VEXKyCarrierOf(on);
  if (geometry && edge)
    geometry = edge; // its ends, not those of its curve
  // Has to agree with the tag's own SetGeometry, which makes four for a NURBS surface and two
  // otherwise.
  const bool hasFourTags = dynamic_cast<VEXNurbsSurface*>(geometry) != nullptr;
  int values[4] = {2, 2, 2, 2};
  // The choices are read before the tag ends, so that its replacement starts with them. The 2,
  // tangent, is for cells without a tag.
  if (cell.tag) {
    cell.tag->GetContinuities(values[0], values[1], values[2], values[3]);
    if (!geometry || cell.hasFourTags != hasFourTags) // it can't grow
      End(cell);
  }
  if (!geometry)
    return;
  const bool isNew = !cell.tag;
  if (isNew)
    cell.tag = new VEXKyContinuityModification(geometry, this, 1, 0, 0, 0, 1);
  else
    cell.tag->SetGeometry(geometry, 1);
  // Comes after the geometry, because the tag's SetGeometry drops its limits. With them the tags
  // stand at the sides of the face, not of the whole surface.
  if (face) {
    const VEXSurLimits limits = VEXKyLimitsOfFace(face);
    cell.tag->SetSurfLim(&limits, 1);
  }
  if (isNew) {
    const int least = face ? 1 : 2, most = 3;
    cell.hasFourTags = hasFourTags;
    cell.tag->SetMinimumContinuities(least, least, least, least);
    cell.tag->SetMaximumContinuities(most, most, most, most);
    cell.tag->SetContinuities(values[0], values[1], values[2], values[3], 1);
    FollowTag(position);
    // Uses another fraction than the element's text, which takes 1/2 on a face and 1/3 on an edge,
    // so the two stand apart.
    cell.warning = new VEXKy3DPixelImage(this, VEXKyPlaceOn(on, face ? 1 / 3.0 : 1 / 2.0).value_or(VEXMathPoint()), 5,
                                         -5, VEXKyPresetWarning, 0);
    cell.warning->SetText("VEXKyControlPoints", "MessageContinuity.Title", VEXKyRightBottom, 0);
  }
  ShowTag(cell);
}

// The callback keeps this number, counted from 1, so it names another cell once cells before it
// come or go.
void VEXKyApproxManager::FollowTag(std::size_t position) {
  if (VEXKyContinuityModification* tag = _cells[position].tag)
    AddAnalyseNotificationCB(tag, tag->GetContinuityModifNotification(), &VEXKyApproxManager::ContinuityTagModified,
                             VEXDataOfInt(static_cast<int>(position) + 1));
}

/// Continuities matter while something is asked for.
bool VEXKyApproxManager::AreTagsShown() const {
  return !HasNoOption() && (!_settings || _settings->GetContinuityShowMode());
}

void VEXKyApproxManager::ShowTag(const Cell& cell) const {
  const bool isShown = AreTagsShown();
  if (cell.tag)
    cell.tag->SetVisibility(isShown, isShown, 1);
  if (cell.warning)
    cell.warning->SetShowMode(isShown && cell.isInfeasible ? VEXKy3DPixelImage::Shown : VEXKy3DPixelImage::Hidden);
}

void VEXKyApproxManager::RefreshContinuityDisplay() {
  if (!_settings)
    return;
  for (const Cell& cell : _cells)
    ShowTag(cell);
  FollowOptions();
}

/// One continuity for all borders of an element: the one that was chosen last.
void VEXKyApproxManager::ContinuityTagModified(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  if (position < 1 || position > static_cast<int>(_cells.size()))
    return;
  int chosen = 0;
  if (const VEXKyContinuityModification* tag = _cells[static_cast<std::size_t>(position) - 1].tag) {
    int values[4];
    tag->GetContinuities(values[0], values[1], values[2], values[3]);
    // The tag notes its border before it notifies, so this picks the value just chosen.
    const int border = tag->GetBorderSender();
    chosen = border >= 0 && border < 4 ? values[border] : 0;
  }
  // With elements of 2 and 3 cells, position 4 lies in the second one: first is 2, next is 5, and
  // cells 2 to 4 take the value.
  int first = 0;
  for (const Element& element : _elements) {
    const int next = first + element.cells;
    for (int cell = first; position > first && position <= next && cell < next; ++cell)
      if (VEXKyContinuityModification* tag = _cells[static_cast<std::size_t>(cell)].tag)
        tag->SetContinuities(chosen, chosen, chosen, chosen, 1);
    first = next;
  }
  if (_isAutomatic)
    ConvertAgain();
}

// The orders of a single result

void VEXKyApproxManager::CreateOrderTag(VEXBody* body) {
  // The whole body shares one tag: the first cell with geometry makes it, further ones move it, so
  // it ends at the last. A tag from an earlier call is reused with its callback.
  for (VEXCell* cell : VEXKyFacesOrEdges(body)) {
    VEXGeometry* spline = VEXKyCarrierOf(cell);
    if (!spline)
      continue;
    if (_orderTag) {
      _orderTag->SetGeometry(spline);
      _orderTag->SetVisibility(1, 1);
      continue;
    }
    _orderTag = new VEXKyDegreeModification(_factory, spline, this, 1, 0, 0, 0, 0, 0);
    AddAnalyseNotificationCB(_orderTag, _orderTag->GetDegreeModifNotification(), &VEXKyApproxManager::OrderTagModified);
  }
  if (_orderTag)
    _orderTag->SetColor(VEXPalette::Red);
}

/// The panel runs the conversion then. Its other order stays: the result may have come out simpler than allowed.
void VEXKyApproxManager::OrderTagModified(VEXCommand*, VEXNotification*, void*) {
  if (!_orderTag || !_dialog)
    return;
  int chosenU = 0, chosenV = 0, degreeU = 0, degreeV = 0, unused = 0;
  // Read before the panel is called, as the conversion may move the tag.
  _orderTag->GetDegrees(chosenU, chosenV);
  VEXKyDegreeModifServices::GetUVParameters(_orderTag->GetGeometry(), unused, degreeU, unused, unused, degreeV, unused);
  const bool hasV = dynamic_cast<VEXSurface*>(_orderTag->GetGeometry()) != nullptr;
  // An order is the degree plus 1: if 6 is chosen on a spline of degree 5, the panel gets 7.
  if (hasV && chosenV > 0 && chosenV != degreeV)
    _dialog->SetOrderVSpinnerValue(chosenV + 1, _isAutomatic);
  // Setting the V order runs code of the panel, hence the second look at _dialog.
  if (_dialog && chosenU > 0 && chosenU != degreeU)
    _dialog->SetOrderUSpinnerValue(chosenU + 1, _isAutomatic);
}
