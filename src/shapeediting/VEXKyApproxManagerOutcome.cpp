/*
 * Tells how a conversion went, for each element in the view and for all of them in the panel.
 * ShowOutcome measures every element that still has its input, colours its text by the distance
 * found and gathers the radii, then fills the panel from the sums. Measuring comes first because
 * it may still turn a result into a failure or take away its claim to be exact. A measure is kept
 * between runs and used again while input and surfaces are the same.
 */
#include <algorithm>

#include "VEXKyApproxManagerDialog.h"
#include "VEXKyApproxManagerParts.h"
#include "VEXKyElementCells.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUnitServices.h"
#include "VEXNurbs.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

void VEXKyApproxManager::ShowOutcome() {
  Bends bends;
  for (Element& element : _elements) {
    if (IsGone(element))
      continue;
    // One that is left alone needs no text as long as it has a result; without one, the failure
    // has to be seen.
    const bool isTold = !IsLeftAlone(element) || !element.result;
    if (isTold && !element.visual)
      MakeVisual(element);
    else if (!isTold)
      EndVisual(element);
    // Stays in place if the element fails, since the loop then goes on without writing another
    // text.
    Tell(element, VEXPalette::Brown, VEXKyApproxManagerVisu::Read("Error.Message", "Not converted")); // at first
    Measure(element);
    if (element.hasFailed)
      continue;
    AddBends(element, bends);
    // Counts just when a tolerance is asked for. With 0.01 and a resolution of 0.001, crimson
    // starts above 0.0105.
    const bool strays = _dialog && _dialog->GetTolerCheckState() == VEXDlgCheck &&
                        element.deviation > _dialog->GetTolerSpinnerValue() + 0.5 * _factory->GetResolution();
    Tell(element, strays || element.exceedsLimits ? VEXPalette::Crimson : VEXPalette::Green,
         element.isExact ? VEXKyApproxManagerVisu::Read("Exact.Message", "Exact") : "");
  }
  if (_dialog)
    ShowResults(bends);
  ShowSingleOrder();
  SetVisibility(ShownToo, 0);
}

void VEXKyApproxManager::Tell(const Element& element, unsigned colour, const VEXUnicodeString& text) {
  if (!element.visual)
    return;
  element.visual->SetTextColor(colour);
  element.visual->SetShortText(text);
}

namespace {

bool HaveSameSurfaces(const VEXBody* one, const VEXBody* other) {
  const VEXListPtrVEXCell cells = VEXKyFacesOrEdges(one), others = VEXKyFacesOrEdges(other);
  // Two empty lists would be equal, so at least one cell is asked for. Edges give false here,
  // which means that curves are measured anew each time.
  return cells.Size() > 0 && std::ranges::equal(cells, others, [](const VEXCell* a, const VEXCell* b) {
           const auto *face = dynamic_cast<const VEXFace*>(a), *its = dynamic_cast<const VEXFace*>(b);
           return face && its && face->GetSurface()->IsEqualTo(its->GetSurface());
         });
}

} // namespace

bool VEXKyApproxManager::IsMeasured(const Element& element) {
  // The count of changes notices an input that was edited since, and the surfaces a result that
  // came out differently.
  return element.measure && element.measured && element.inputAt == element.input->GetChangeCount() &&
         HaveSameSurfaces(element.measured, element.result);
}

/// From all that the element stands on: a result has as many cells.
void VEXKyApproxManager::Measure(Element& element) const {
  element.deviation = 0;
  element.hasFailed = !element.result;
  if (element.hasFailed || IsLeftAlone(element)) {
    element.measure.reset();
    return;
  }
  // The new result has the same surfaces, so the measure takes it over and the distance stays good
  // without another run.
  if (_dialog && IsMeasured(element)) {
    element.measure->SetFinalSurface(element.result);
    element.measured = element.result;
    element.deviation = element.measure->GetMaxDistance();
    return;
  }
  element.measure.reset();
  element.measured = nullptr;
  VEXListPtrVEXGeometry carriers;
  for (const VEXCell* cell : VEXKyFacesOrEdges(element.input))
    if (VEXGeometry* carrier = VEXKyCarrierOf(cell))
      carriers.Append(carrier);
  // Nothing to measure from: the element counts as converted, with a deviation of 0.
  if (!carriers.Size())
    return;
  element.measure = std::make_unique<VEXKyMaxDistanceComp>(nullptr, element.result);
  element.measure->SetInitialSurface(carriers);
  // Here the measure exists but hasn't run, and the deviation stays 0.
  if (!_dialog || (element.isSpline && HasNoOption()))
    return;
  VEXXHContext::Run([&] { element.measure->Run(VEXKyFineQuality); });
  // A result whose distance can't be found counts as failed, even though the body is there.
  element.hasFailed = !element.measure->HasMeasured();
  element.isExact = element.isExact && !element.hasFailed;
  element.deviation = element.hasFailed ? 0 : element.measure->GetMaxDistance();
  if (!element.hasFailed) {
    // Noted on success alone, so that a failed measurement is tried again next time.
    element.measured = element.result;
    element.inputAt = element.input->GetChangeCount();
  }
}

void VEXKyApproxManager::AddBends(const Element& element, Bends& bends) {
  if (!dynamic_cast<VEXEdge*>(VEXKyFirstCell(element.input)))
    return;
  // Stays 0 if the calculation breaks off, and the curve then adds nothing.
  int done = 0;
  double least = 0, greatest = 0;
  VEXUnicodeString minRadius, maxRadius;
  VEXXHContext::Run([&] { done = GetCurvature(element.result, least, greatest, minRadius, maxRadius); });
  if (!done)
    return;
  // The least bend goes with the greatest radius. Curves that bend from 0.1 to 0.5 and from 0.2 to
  // 0.8 give 0.1 and 0.8 together, so radii of 10 and 1.25.
  if (least <= bends.least)
    bends.least = least, bends.maxRadius = maxRadius;
  if (greatest >= bends.greatest)
    bends.greatest = greatest, bends.minRadius = minRadius;
}

void VEXKyApproxManager::ShowResults(const Bends& bends) {
  const auto hasResult = [](const Element& element) { return element.result != nullptr; };
  // One result is enough for OK; the others may have failed.
  _dialog->SetButtonSensitivity(VEXDlgDiaOK, std::ranges::any_of(_elements, hasResult) ? VEXDlgEnable : VEXDlgDisable);
  _dialog->SetControlPointsDisplaySensitivity(VEXDlgEnable);
  ShowDeviations();
  VEXUnicodeString most;
  // A deviation no greater than the resolution is written as 0. If all have failed there is no
  // worst, and the field is left empty.
  if (const Element* worst = FindWorst())
    GetLengthInCurrentUnit(worst->deviation > _factory->GetResolution() ? worst->deviation : 0, most,
                           VEXKyWithoutUnitSuffix);
  _dialog->SetMaxDevEditorValue(most);
  _dialog->SetMinMaxRadiusEditorValue(bends.minRadius, bends.maxRadius);
  ShowControlPoints();
}

// The orders of a result that is one arc or one patch

namespace {

bool IsOnePiece(const VEXBody* body) {
  // Domains are counted from 1. With exactly one cell, the first cell below stands for the whole
  // body.
  if (!body || body->GetNumberOfDomains() != 1 || body->GetDomain(1)->GetNumberOfCells() != 1)
    return false;
  VEXGeometry* carrier = VEXKyCarrierOf(VEXKyFirstCell(body));
  if (const auto* surface = dynamic_cast<VEXSurface*>(carrier))
    return surface->GetNumberOfPatchesU() == 1 && surface->GetNumberOfPatchesV() == 1;
  const auto* curve = dynamic_cast<VEXCurve*>(carrier);
  return curve && curve->GetNumberOfArcs() == 1;
}

} // namespace

/// The orders can be chosen in the view while the panel limits them. The segments then need no words.
void VEXKyApproxManager::ShowSingleOrder() {
  if (_isAutomatic && _dialog && _dialog->GetOrdersCheckState() == VEXDlgCheck && _elements.size() == 1 &&
      IsOnePiece(_elements.front().result)) {
    constexpr int piecesAlone = 4;
    SetSegmentMode(piecesAlone);
    CreateOrderTag(_elements.front().result);
  } else if (_orderTag) {
    // Hidden but kept, so the tag is still there for the next single piece.
    _orderTag->SetVisibility(0, 1);
  }
}
