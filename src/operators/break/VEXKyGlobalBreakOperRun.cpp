/*
 * Picks the verb and carries out all of them except the joint trim of shells. When bodies are
 * broken one by one, Cut lays the cutting elements on the body and adds reports, Disconnect parts
 * the body there, and the pieces may then be relimited and measured. Cut must come first, as it
 * may also extend a wire, which from then on stands in for the body. Pieces land in the slot of
 * their body in _results. Cut, Assemble and TakeApart serve the joint trim as well.
 */
#include <algorithm>

#include "VEXHybAssemble.h"
#include "VEXKyBodyTools.h"
#include "VEXKyBreakServices.h"
#include "VEXKyDeassembleBodyOper.h"
#include "VEXKyDisconnectionReport.h"
#include "VEXKyExplodeMultiSegmentBodyOper.h"
#include "VEXKyExtrapolationReport.h"
#include "VEXKyGlobalBreakOperImpl.h"
#include "VEXKyProjectionReport.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXTopologicalOperator.h"

// Returns 1 or 0, not an HRESULT. Exploding wins over splitting wires when both modes are 1. The
// verbs write to _results by body number without resizing it, so a slot for each body must exist
// before they start.
int VEXKyGlobalBreakOperImpl::Run() {
  DropUntakenResults();
  _context = *GetTopData();
  HRESULT result = E_FAIL;
  const bool isDone = VEXXHContext::Run([&] {
    if (_explodes == 1)
      result = Explode();
    else if (_splitsWires == 1)
      result = SplitWires();
    else if (VEXKyRWQLevelManager::GetKyBreakFeature() && !StartsWithWire())
      result = TrimTogether();
    else
      result = BreakOneByOne();
  });
  return isDone && SUCCEEDED(result);
}

/// Places without a body don't count.
bool VEXKyGlobalBreakOperImpl::StartsWithWire() const {
  // The first body present decides for all: a wire followed by surfaces is broken one by one, even
  // with the feature on.
  const auto first = std::find_if(_bodies.begin(), _bodies.end(), [](const VEXBody* body) { return body != nullptr; });
  return first != _bodies.end() && VEXKyBreakServices::GetDimension(*first) == 1;
}

// Empty places count in the sizes, so a list of nulls passes here. BreakOneByOne then still
// returns E_FAIL, since it broke nothing.
bool VEXKyGlobalBreakOperImpl::IsReadyToCut() {
  return GetTopData()->GetJournal() && _cuttings.Size() > 0 && _bodies.Size() > 0;
}

HRESULT VEXKyGlobalBreakOperImpl::BreakOneByOne() {
  if (!IsReadyToCut())
    return E_FAIL;
  _reports.clear();
  // One body that gets through without an error is enough for S_OK, even if it yields no pieces.
  // Only the diagnostic and the reports tell of that.
  HRESULT result = E_FAIL;
  for (int i = 1; i <= _bodies.Size(); ++i) {
    // Added before the test for null, so that body i finds its reports at i - 1 even after an
    // empty place.
    const auto& reports = _reports.emplace_back(VEXVar<VEXKyReportStack>::Take(new VEXKyReportStack));
    if (!_bodies[i])
      continue;
    // Stands outside the guarded call, so the journal reaches the caller after an error too.
    const Turn turn(*this);
    if (VEXXHContext::Run([&] { Break(i, *reports); }))
      result = S_OK;
    else
      Note(NotDivided);
  }
  return result;
}

void VEXKyGlobalBreakOperImpl::Break(int number, VEXKyReportStack& reports) {
  VEXBody* body = _bodies[number];
  VEXListPtrVEXBody& pieces = _results[number - 1].bodies;
  {
    Growth growth;
    // If a wire was extended, the cut lies on the grown copy. That one must be disconnected
    // instead of the body, and growth tells which ends to drop afterwards.
    const Temporary cut = Hold(Cut(number, reports, &growth));
    if (cut)
      pieces = Disconnect(growth.body ? growth.body : body, cut, growth);
  }
  if (pieces.Size() > 0)
    ForgetShortCuts();
  else {
    Note(NotDivided);
    AddCuttingReport<VEXKyDisconnectionReport>(reports);
  }
  if (_relimits == 1) {
    Relimit(pieces, body, &reports);
    if (_measures == 1)
      MeasureDeviation(body, pieces);
  }
}

VEXBody* VEXKyGlobalBreakOperImpl::Cut(int number, VEXKyReportStack& reports, Growth* growth) {
  VEXBody* body = _bodies[number];
  const bool isTogether = _cutsTogether == 1 && VEXKyBreakServices::GetDimension(body) == 2;
  Temporary cut = Hold(isTogether ? CutByAll(body, reports) : CutByEach(number, growth));
  // CutByAll is given the stack itself. For the other way the report is added before the test for
  // null, so a body that nothing cuts has one too.
  if (!isTogether)
    AddCuttingReport<VEXKyProjectionReport>(reports);
  if (!cut)
    return nullptr;
  if (growth && growth->body)
    body = growth->body;
  AddExtrapolationReport(reports, cut, body);
  // Changes the journal, and so comes after the report, which is computed with the carriers still
  // in it.
  ForgetCarriers(cut, body);
  VEXBody* followed = FollowBody(cut, body);
  return followed ? followed : cut.Keep();
}

/// A cut comes from what was laid there, not from the faces or edges below it: these lead to their own parts only.
void VEXKyGlobalBreakOperImpl::ForgetCarriers(const VEXBody* cut, const VEXBody* body) {
  VEXListPtrVEXCell cells;
  cut->GetAllCells(cells);
  for (const VEXCell* cell : cells) {
    VEXListPtrVEXHDKJournal orders;
    _context.GetJournal()->GetOrders(cell, orders);
    // For an edge of the cut, a face of the body is struck from the origins, as 2 > 1, while an
    // edge of the body stays. The loop walks over a copy of the origins because RemoveFirst
    // changes the item's own list.
    for (VEXHDKJournal* order : orders)
      if (auto* item = dynamic_cast<VEXHDKJournalItem*>(order); item && item->GetLastObjects().Size() > 0)
        for (VEXGeometry* origin : VEXListPtrVEXGeometry(item->GetFirstObjects()))
          if (const auto* carrier = dynamic_cast<const VEXCell*>(origin);
              carrier && carrier->GetDimension() > cell->GetDimension() && carrier->BelongsTo(body))
            item->RemoveFirst(origin);
  }
}

/// The last event decides: an error after a body that was taken apart is a failure.
HRESULT VEXKyGlobalBreakOperImpl::Explode() {
  // Done, failed, done gives S_OK, while done, failed gives E_FAIL. A body that yields no parts
  // leaves the result as it was.
  HRESULT result = E_FAIL;
  for (int i = 1; i <= _bodies.Size(); ++i) {
    if (!_bodies[i])
      continue;
    const bool isDone = VEXXHContext::Run([&] {
      VEXKyExplodeMultiSegmentBodyOper parts(_factory, _bodies[i], VEXKyExplodeUV);
      parts.Run();
      VEXListPtrVEXBody& pieces = _results[i - 1].bodies;
      parts.GetResult(pieces);
      if (pieces.Size() == 0)
        return;
      result = S_OK;
      if (_relimits == 1 && _measures == 1)
        MeasureDeviation(_bodies[i], pieces);
    });
    if (!isDone)
      result = E_FAIL;
  }
  return result;
}

// Bodies without exactly one edge are passed over with no pieces, and the verb succeeds even if
// that goes for all of them.
HRESULT VEXKyGlobalBreakOperImpl::SplitWires() {
  for (int i = 1; i <= _bodies.Size(); ++i) {
    const VEXListPtrVEXCell edges = _bodies[i] ? GetCells(_bodies[i], 1) : VEXListPtrVEXCell();
    if (edges.Size() != 1)
      continue;
    const Turn turn(*this);
    VEXListPtrVEXBody& pieces = _results[i - 1].bodies;
    pieces = SplitWire(static_cast<VEXEdge*>(edges[1]));
    if (_relimits == 1)
      Relimit(pieces, _bodies[i], nullptr);
  }
  return S_OK;
}

/// Pieces of equal length, from the start on.
VEXListPtrVEXBody VEXKyGlobalBreakOperImpl::SplitWire(VEXEdge* edge) {
  // The splitting is done on a copy, so the edge of the input stays whole.
  VEXBody* copy = nullptr;
  CreateBodyFromCell(_factory, VEXCell_var(edge), 1, copy, &_context);
  const Temporary whole = Hold(copy);
  if (!whole)
    return {};
  VEXTopologicalOperator tools(_factory, &_context);
  const VEXDomain* wire = whole->GetDomain(1);
  VEXEdge_var left = static_cast<VEXEdge*>(wire->GetCell(1));
  // Each round cuts one k-th off the front of what is left. A length of 12 in 3 pieces loses 4 at
  // k = 3, and the remaining 8 is halved at k = 2, which gives 4, 4 and 4.
  for (int k = _numberOfWirePieces; k >= 2; --k) {
    VEXCrvParam start, end;
    left->GetParams(start, end);
    const VEXMassProperties1D length(left->GetCurve(), _context.GetSoftwareConfiguration());
    VEXListPtrVEXEdge parts;
    tools.SplitEdge(left, length.GetParamFromLength(start, length.GetLengthFromParams(start, end) / k), parts);
    left = parts[2];
  }
  VEXListPtrVEXBody pieces;
  // The number is tested again because an unsplit wire still has one cell. With 1 or less there
  // are no pieces at all, not a single copy.
  for (int k = 1; _numberOfWirePieces >= 2 && k <= wire->GetNumberOfCells(); ++k) {
    VEXBody* piece = nullptr;
    CreateBodyFromCell(_factory, VEXCell_var(wire->GetCell(k)), 1, piece, &_context);
    pieces.Append(piece);
  }
  return pieces;
}

// The tolerance is the factor times the resolution of the factory, so a factor of 1 joins within
// the resolution itself.
VEXBody* VEXKyGlobalBreakOperImpl::Assemble(VEXListPtrVEXBody& bodies, double factor) {
  return TryToMake([&] {
    const std::unique_ptr<VEXHybAssemble> joining(VEXCreateTopAssemble(_factory, &_context, bodies));
    joining->SetTolerance(factor * _factory->GetResolution());
    joining->Run();
    return joining->GetResult();
  });
}

VEXListPtrVEXBody VEXKyGlobalBreakOperImpl::TakeApart(VEXBody* body, unsigned char byDomains) {
  VEXListPtrVEXBody parts;
  const std::unique_ptr<VEXKyDeassembleBodyOper> taking(
      VEXCreateTopKyDeassembleBodyOper(_factory, &_context, body, byDomains, nullptr));
  taking->Run();
  taking->GetResult(parts, nullptr);
  return parts;
}

template <class Report, class Inputs>
void VEXKyGlobalBreakOperImpl::AddReport(VEXKyReportStack& reports, Inputs setInputs) {
  _context.GetJournal()->Tass();
  const auto report = VEXVar<Report>::Take(new Report);
  setInputs(*report);
  // Computed while _context still has the journal of the current Turn, so this must be called
  // before that Turn ends.
  report->SetData(&_context);
  report->ComputeReport();
  report->SetData(GetTopData()); // what it reads from now on lives longer
  reports.Add(report);
}

template <class Report> void VEXKyGlobalBreakOperImpl::AddCuttingReport(VEXKyReportStack& reports) {
  AddReport<Report>(reports, [this](Report& report) { report.SetInputs(_cuttings); });
}
// Other sources see only the declaration in the header and link against this instance. Another
// kind of report used there needs a line of its own.
template void VEXKyGlobalBreakOperImpl::AddCuttingReport<VEXKyProjectionReport>(VEXKyReportStack&);

void VEXKyGlobalBreakOperImpl::AddExtrapolationReport(VEXKyReportStack& reports, VEXBody* cut, VEXBody* body) {
  Note(CutTooShort);
  AddReport<VEXKyExtrapolationReport>(reports, [&](VEXKyExtrapolationReport& report) {
    report.SetInputs(cut, body);
    report.SetCuttings(_cuttings);
  });
}
