/*
 * Converts the elements one after the other and decides whether the results can be accepted
 * without asking. Run serves the father's own course and ConvertAgain a change in the panel; both
 * go through ConvertAll, which drops the old results, reads the panel into a Request, converts and
 * has the outcome shown. The cells of all elements lie in one list, _cells, in the order of the
 * elements, so each step carries along how many cells come before. What MakeResult finds out about
 * exactness goes through the element to the tags, the displays and the final answer.
 */
#include <algorithm>

#include "VEXApplicationFrame.h"
#include "VEXCheckAvailableMemory.h"
#include "VEXIGeometricalElement.h"
#include "VEXILinkableObject.h"
#include "VEXKyApproxConversion.h"
#include "VEXKyApproxManagerDialog.h"
#include "VEXKyApproxManagerParts.h"
#include "VEXKyCloneManager.h"
#include "VEXKyElementCells.h"
#include "VEXKyMultiSegmentBodyRep.h"
#include "VEXKyTopologicalContext.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

// What is wanted of one run, read once at its start. It is passed by reference because MakeResult
// can still withdraw the exact forms.
struct VEXKyApproxManager::Request {
  VEXTopData* data = nullptr;
  double tolerance = 0;
  VEXKyApproxLimits limits{};
  bool isSingle = false, limitsOrders = false, limitsSegments = false;
  bool takesExactForms = true; // while nothing else is asked for
};

VEXKyApproxManager::Request VEXKyApproxManager::ReadRequest(VEXTopData* data) const {
  // The settings and the panel speak of orders, the conversion of degrees, which are one less:
  // order 16 is degree 15.
  const int highest = (_settings ? _settings->GetMaxOrderValue() : 16) - 1;
  Request run{
      .data = data, .tolerance = _factory->GetResolution(), .limits = {highest, highest}, .isSingle = _isSingle};
  if (!_dialog)
    return run;
  run.tolerance = _dialog->GetTolerSpinnerValue(); // the resolution while it is left open
  run.takesExactForms = HasNoOption();
  run.limitsOrders = _dialog->GetOrdersCheckState() == VEXDlgCheck;
  run.limitsSegments = _dialog->GetSegmentsCheckState() == VEXDlgCheck;
  if (run.limitsOrders) {
    run.limits.degreeU = static_cast<int>(_dialog->GetOrderUSpinnerValue()) - 1;
    run.limits.degreeV = static_cast<int>(_dialog->GetOrderVSpinnerValue()) - 1;
  }
  // A single segment counts just while the segments are limited; otherwise the remembered choice
  // has no effect.
  run.isSingle &= run.limitsSegments;
  if (run.limitsSegments) {
    run.limits.segmentsU = static_cast<int>(_dialog->GetNbSegmentsUSpinnerValue());
    run.limits.segmentsV = static_cast<int>(_dialog->GetNbSegmentsVSpinnerValue());
  }
  return run;
}

/// The father has taken the results, and knows how it goes on, before it hears that they are accepted.
void VEXKyApproxManager::Run() {
  if (!CanRun())
    return;
  _isExactThroughout = ConvertAll();
  // Put off until after the delivery, with a reference of its own to the manager for the time in
  // between.
  if (_isExactThroughout)
    AfterDelivery([self = VEXVar<VEXKyApproxManager>(this)] { self->Accept(); });
}

/// Somebody changes what is wanted while the father waits for an answer: exact results are one.
void VEXKyApproxManager::ConvertAgain() {
  _isExactThroughout = false;
  const bool isExact = CanRun() && ConvertAll();
  // Sent even if nothing could be converted, as the wishes have changed all the same. It goes
  // before the acceptance, so that the father knows the new results first.
  SendNotification(GetFather(), _modified);
  if (isExact)
    Accept();
}

void VEXKyApproxManager::Accept() {
  if (_dialog) // else the father has ended this meanwhile
    SendNotification(GetFather(), GetDiaOKNotification());
}

bool VEXKyApproxManager::CanRun() const { return !_elements.empty() && _factory && (_isAutomatic || _isApplied); }

bool VEXKyApproxManager::ConvertAll() {
  DiscardResults();
  if (VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame())
    frame->SetBusyCursor();
  _showsInformation = _dialog && _dialog->GetInformationCheckState() == VEXDlgCheck;
  // Taken before the conversion, which may drop elements for want of memory. A shorter list is
  // then not accepted unasked.
  const std::size_t wanted = _elements.size();
  ConvertElements();
  ShowOutcome();
  if (std::ranges::any_of(_elements, &Element::hasFailed))
    _isTakenUnasked = false; // somebody has to see that
  // Exact results need no look, nor do those without a text in the view. A single failure spoils
  // it for all.
  const auto needsNoLook = [](const Element& element) {
    return !element.hasFailed && (element.isExact || !element.visual);
  };
  return _exactMode > 1 && _dialog && _elements.size() == wanted && std::ranges::all_of(_elements, needsNoLook);
}

void VEXKyApproxManager::ConvertElements() {
  const VEXKyTopologicalContext context(_data);
  Request run = ReadRequest(context);
  _hasResults = true;
  std::size_t cellsBefore = 0;
  for (std::size_t i = 0; i < _elements.size(); ++i) {
    float memory = 0;
    VEXCheckAvailableMemory(3, memory);
    // Positions are counted from 1. The memory isn't read again in this loop, so above the limit
    // this element and all after it go: at i = 2 of five, the first two remain.
    while (memory > _memoryLimit && _elements.size() > i)
      RemovePosition(static_cast<int>(i) + 1);
    if (_elements.size() == i)
      break;
    if (IsGone(_elements[i]))
      PassOver(_elements[i], cellsBefore);
    else
      Convert(_elements[i], cellsBefore, run);
    // Counts for those passed over too, or the later elements would get the wrong cells. With 3, 1
    // and 2 cells they start at 0, 3 and 4.
    cellsBefore += static_cast<std::size_t>(_elements[i].cells);
  }
}

bool VEXKyApproxManager::IsGone(const Element& element) {
  // An element that has no input at all doesn't count as gone.
  if (!element.input)
    return false;
  const VEXILinkableObject_var feature(VEXIGeometricalElement::FindOwner(element.input));
  return !element.input->GetContainer() || (feature && !feature->GetDocument());
}

/// An element without its input keeps its place in the list: the removal may be undone.
void VEXKyApproxManager::PassOver(Element& element, std::size_t cellsBefore) {
  // Not a failure: a missing input must not keep the others from being accepted.
  element.hasFailed = element.isExact = false;
  element.deviation = 0;
  EndVisual(element);
  for (std::size_t i = cellsBefore; i < cellsBefore + static_cast<std::size_t>(element.cells); ++i)
    End(_cells[i]);
}

void VEXKyApproxManager::Convert(Element& element, std::size_t cellsBefore, Request& run) {
  // Stands for all borders when the first cell has no tag to ask.
  int continuities[4] = {2, 2, 2, 2};
  if (element.cells > 0 && _cells[cellsBefore].tag)
    _cells[cellsBefore].tag->GetContinuities(continuities[0], continuities[1], continuities[2], continuities[3]);
  element.isExact = element.exceedsLimits = false;
  element.result = MakeResult(element, std::max(continuities[0], continuities[1]), run);
  // Without a body, the claim to be exact is dropped.
  element.isExact = element.isExact && element.result;
  // Below mode 2 everything is told. From 2 on, exact results and those left alone pass without
  // tags or displays.
  const bool isTold = _exactMode < 2 || !(IsLeftAlone(element) || element.isExact);
  if (isTold) {
    CreateContinuityTag(element.input, element.result, static_cast<int>(cellsBefore));
    MarkCells(element, cellsBefore, CanHold(element, continuities[0], run));
  }
  if (isTold && (element.result || _exactMode < 2))
    element.segments =
        Show(new VEXKyMultiSegmentBodyRep(element.result, GetSegmentMode(_elements.size() == 1) | outlines, 1));
  // Comes last because the choice above still needs the flag as MakeResult set it.
  element.isExact = element.isExact && !element.isSpline; // that was no conversion
}

namespace {

VEXBody* Copy(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body) {
  // Stays null if the copying breaks off, and the element then ends up without a result.
  VEXBody* copy = nullptr;
  VEXXHContext::Run([&] {
    VEXKyCloneManager copies(factory, data, 1);
    copies.Add(body);
    copies.Run();
    copy = dynamic_cast<VEXBody*>(copies.ReadImage(body));
  });
  return copy;
}

/// How many derivatives run through the joints, for a continuity at the borders.
int JointsFor(int continuity, bool isSurface) {
  constexpr int tangency = 2;
  // A continuity of 3 gives 2 and tangency gives 1. Below that a curve still gets 1 and a surface
  // 0.
  return continuity > tangency ? 2 : continuity == tangency || !isSurface ? 1 : 0;
}

} // namespace

VEXBody* VEXKyApproxManager::MakeResult(Element& element, int continuity, Request& run) const {
  const VEXCell* first = VEXKyFirstCell(element.input);
  const int dimension = first ? first->GetDimension() : -1;
  // This hands back the input itself, not a copy, so result and input are then the same body.
  if (element.isSpline && _duplicateMode == SameSplines)
    return element.input;
  if ((element.isSpline && _displayTagMode == CopiedSplines) || dimension == 0)
    return Copy(_factory, run.data, element.input);
  // An input without cells has dimension -1 and ends here without a result.
  if (dimension != 1 && dimension != 2)
    return nullptr;

  bool inSpace = true;
  if (dynamic_cast<VEXPCurve*>(VEXKyCarrierOf(first))) {
    inSpace = Get3DConversionCheckState() == VEXDlgCheck;
    // Leaving the surface rules out the exact forms, and as the request is shared, also for the
    // elements that follow.
    run.takesExactForms &= !inSpace;
  }
  const bool isSurface = dimension == 2;
  VEXKyApproxConversion conversion(_factory, run.data, element.input, _cell, _isolate);
  element.isExact = _exactMode != 0 && run.takesExactForms && conversion.ConvertExactly();
  // Reached without a body when there is no exact form to take, and then the approximation below
  // has its turn.
  if (VEXBody* exact = conversion.GetResult())
    return exact;
  // A copy, so that the caps for this element don't carry over to the next.
  VEXKyApproxLimits limits = run.limits;
  if (run.isSingle && !IsLeftAlone(element))
    limits.segmentsU = limits.segmentsV = 1;
  if (isSurface) { // the most that one has
    constexpr int highestDegree = 15;
    limits.degreeU = std::min(limits.degreeU, highestDegree);
    limits.degreeV = std::min(limits.degreeV, highestDegree);
  }
  // What should be exact or left alone is held to the resolution, however wide the tolerance in
  // the panel.
  const bool isFine = element.isExact || IsLeftAlone(element);
  conversion.Approximate(limits, JointsFor(continuity, isSurface), isFine ? _factory->GetResolution() : run.tolerance,
                         inSpace);
  element.exceedsLimits = (run.limitsOrders || run.limitsSegments) && conversion.Exceeds(limits);
  return conversion.GetResult();
}

// Continuities that can't be held

bool VEXKyApproxManager::CanHold(const Element& element, int continuity, const Request& run) const {
  constexpr int tangency = 2, enoughForTangency = 3, enoughForAll = 5;
  const VEXCell* first = VEXKyFirstCell(element.input);
  const int dimension = first ? first->GetDimension() : -1;
  if (!run.limitsOrders)
    return true;
  // With orders and segments both limited there is no freedom left for the borders.
  if (run.limitsSegments)
    return false;
  if (!_settings || !_settings->GetContinuityShowMode() || (dimension != 1 && dimension != 2))
    return true;
  // A surface is as good as its weaker direction: degrees 5 and 3 count as 3, which holds tangency
  // but not a continuity of 3.
  const int degree = dimension == 1 ? run.limits.degreeU : std::min(run.limits.degreeU, run.limits.degreeV);
  return degree >= enoughForAll || (degree >= enoughForTangency && continuity <= tangency);
}

void VEXKyApproxManager::MarkCells(const Element& element, std::size_t cellsBefore, bool isFeasible) {
  for (std::size_t i = cellsBefore; i < cellsBefore + static_cast<std::size_t>(element.cells); ++i) {
    Cell& cell = _cells[i];
    // Noted even for a cell without a tag, which has no colour to show it.
    cell.isInfeasible = !isFeasible;
    if (cell.tag)
      cell.tag->SetColor(isFeasible ? VEXPalette::Teal : VEXPalette::Red);
    ShowTag(cell);
  }
}
