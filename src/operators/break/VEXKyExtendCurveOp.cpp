/*
 * Moves the two ends of an open wire and tells the journal what became of its cells. Run drops the
 * old result, then copies the wire when both lengths are 0 and otherwise hands it to the extend
 * engine. A single edge goes through one engine that serves both ends. In a longer wire each
 * growing end gets an engine of its own, and the new edges are joined with a copy of the rest. The
 * two lengths are input and output at once: Run overwrites them with what was reached, so they
 * have to be set again before another Run.
 */
#include "VEXKyExtendCurveOp.h"

#include <cmath>

#include "VEXBodyDuplicate.h"
#include "VEXHybAssemble.h"
#include "VEXInputError.h"
#include "VEXKyExtendCurveEngine.h"
#include "VEXKyOwnResult.h"
#include "VEXXHContext.h"

namespace {

class VEXKyExtendCurveOpImpl : public VEXKyOwnResult<VEXKyExtendCurveOp> {
public:
  VEXKyExtendCurveOpImpl(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXVertex* start, bool isParametric)
      : VEXKyOwnResult(factory, data), _wire(wire), _start(start), _isParametric(isParametric) {}

  HRESULT SetStartLength(const double& length) override { return SetLength(_lengths[0], length); }
  HRESULT SetEndLength(const double& length) override { return SetLength(_lengths[1], length); }
  HRESULT SetExtensionType(const int& type) override {
    _type = type;
    return S_OK;
  }
  HRESULT GetStartLength(double& length) override {
    length = _lengths[0];
    return S_OK;
  }
  HRESULT GetEndLength(double& length) override {
    length = _lengths[1];
    return S_OK;
  }
  int Run() override;

private:
  HRESULT SetLength(double& kept, double length) const;
  void RefuseEdgeWithoutLength();
  VEXBody* CopyWire();
  VEXBody* ExtendWire();
  VEXBody* ExtendOnlyEdge(const VEXWire*);
  VEXBody* ExtendLastEdges(const VEXWire*);
  VEXBody* Assemble(VEXListPtrVEXBody&);
  void ReportRemoved(const VEXBodyDuplicate&, const VEXBody* result);
  void ReportJournal(const VEXKyExtendCurveEngine&, const VEXBody* made, bool withEnd);

  VEXBody_var _wire;
  VEXVertex_var _start;
  bool _isParametric;
  int _type = 1;
  double _lengths[2] = {}; // at the start, at the end
};

HRESULT VEXKyExtendCurveOpImpl::SetLength(double& kept, double length) const {
  // Infinities and NaN leave before the kept length is touched, so the former one stands.
  if (!std::isfinite(length))
    return E_FAIL;
  // A length may be set without a factory, which Run too allows for, and then the default
  // tolerance decides.
  const double resolution =
      (GetFactory() ? GetFactory()->GetToleranceObject() : VEXGetDefaultTolerance()).GetResolution();
  // With a resolution of 0.001, both 0.005 and -0.005 become 0 while 0.02 stays. Run relies on
  // this when it compares the lengths with exactly 0.
  kept = std::abs(length) < 10 * resolution ? 0 : length;
  return S_OK;
}

int VEXKyExtendCurveOpImpl::Run() {
  DropResult();
  if (GetFactory() && _wire) {
    // This throws before anything is made: the old result is gone by then, but the lengths are
    // still those that were set.
    RefuseEdgeWithoutLength();
    VEXXHContext::Run([&] {
      // The temporary owns the new body until Keep, so it is not left behind when Complete throws.
      VEXTemporary<VEXBody> made(_lengths[0] == 0 && _lengths[1] == 0 ? CopyWire() : ExtendWire(), 1);
      if (made)
        made->Complete();
      SetResult(made.Keep());
    });
  }
  // Without a result no end has moved, so nobody may read the asked lengths as reached ones.
  if (!Result())
    _lengths[0] = _lengths[1] = 0;
  if (VEXHDKJournalList* journal = GetTopData()->GetJournal())
    journal->Tass();
  return 0;
}

void VEXKyExtendCurveOpImpl::RefuseEdgeWithoutLength() {
  const VEXDomain* wire = _wire->GetDomain(1);
  // Only the first cell of the first domain is looked at, and a cell that is no edge passes.
  auto* first = wire ? dynamic_cast<VEXEdge*>(wire->GetCell(1)) : nullptr;
  if (first && IsEdgeDegenerate(GetTopData()->GetSoftwareConfiguration(), first, GetFactory()->GetResolution()))
    throw VEXInputError("DegenerateEdgeMsgKey", "VEXKyExtendCurveOp");
}

VEXBody* VEXKyExtendCurveOpImpl::CopyWire() {
  VEXTemporary<VEXBody> copy(GetFactory()->CreateBody(), 1);
  const std::unique_ptr<VEXBodyDuplicate> duplicate(copy->CreateDuplicate(_wire, GetTopData()));
  duplicate->Run();
  VEXListPtrVEXCell cells;
  copy->GetAllCells(cells);
  // Nothing moves here, so the cells of the copy are reported as kept.
  if (VEXHDKJournalList* journal = GetTopData()->GetJournal())
    for (VEXCell* cell : cells)
      journal->ReportKeeping(cell);
  return copy.Keep();
}

/// Null when the wire is closed, or the start no end of it.
VEXBody* VEXKyExtendCurveOpImpl::ExtendWire() {
  const auto* wire = _wire->GetNumberOfDomains() == 1 ? dynamic_cast<VEXWire*>(_wire->GetDomain(1)) : nullptr;
  if (!wire)
    return nullptr;
  return wire->GetNumberOfCells() == 1 ? ExtendOnlyEdge(wire) : ExtendLastEdges(wire);
}

VEXBody* VEXKyExtendCurveOpImpl::ExtendOnlyEdge(const VEXWire* wire) {
  VEXVertex *first, *last;
  wire->GetExtremities(first, last);
  if (!first)
    return nullptr;
  // The engine knows the start by its point alone; without a start vertex the first extremity of
  // the wire serves.
  VEXKyExtendCurveEngine engine(GetFactory(), static_cast<VEXEdge*>(wire->GetCell(1)),
                                _start ? _start->GetMathPoint() : first->GetMathPoint(), _isParametric);
  if (!engine.IsReady())
    return nullptr;
  engine.SetLengths(_lengths[0], _lengths[1]);
  // This corrects the lengths just set, so it has to come between SetLengths and ApplyLengths. Any
  // type other than 2 lets the end give way.
  engine.LeaveSomething(_type == 2 ? engine.Start : engine.End);
  VEXBody* made = engine.ApplyLengths();
  // The engine's wire runs like the edge, so it is turned when the edge runs against the old wire.
  if (wire->GetCellOrientation(1) < 0)
    made->GetDomain(1)->Invert();
  // The reached lengths pass through the same rounding as the asked ones, so a tiny move reads as
  // 0.
  SetStartLength(engine.GetLength(engine.Start));
  SetEndLength(engine.GetLength(engine.End));
  ReportJournal(engine, made, true);
  return made;
}

/// A wire of several edges only grows: its last edges are made anew and joined with the others.
VEXBody* VEXKyExtendCurveOpImpl::ExtendLastEdges(const VEXWire* wire) {
  VEXVertex* ends[2];
  wire->GetExtremities(ends[0], ends[1]);
  // Without a start vertex both ends qualify, so no swap follows and the first extremity stays the
  // start.
  const auto isStart = [&](const VEXVertex* end) {
    return !_start || end->GetMathPoint().DistanceTo(_start->GetMathPoint()) <= GetFactory()->GetResolution();
  };
  if (!ends[0] || !(isStart(ends[0]) || isStart(ends[1])))
    return nullptr;
  // From here on ends[0] belongs to _lengths[0] and ends[1] to _lengths[1].
  if (!isStart(ends[0]))
    std::swap(ends[0], ends[1]);

  const VEXTemporary<VEXBody> others(GetFactory()->CreateBody(), 1);
  const std::unique_ptr<VEXBodyDuplicate> copies(others->CreateDuplicate(_wire, GetTopData()));
  copies->Run();
  // Of three edges with both ends growing one is left (3 > 2), of two edges none (2 > 2 fails). In
  // that case the far ends of the new edges are reported too.
  const bool isAnyLeft = wire->GetNumberOfCells() > (_lengths[0] > 0) + (_lengths[1] > 0);
  VEXListPtrVEXBody parts;
  std::vector<VEXTemporary<VEXBody>> grown;
  for (const int side : {0, 1}) {
    // The length is reset at once, so an end that is skipped reads 0 afterwards: a length of -5
    // shortens nothing and comes back as 0.
    const double length = std::exchange(_lengths[side], 0);
    if (length <= 0)
      continue;
    VEXListPtrVEXCell edges;
    ends[side]->GetUsers(_wire, edges);
    // The engine gets the copied edge, because that one is removed from the copy below; the input
    // wire keeps its cells.
    auto* edge = static_cast<VEXEdge*>(copies->GetImage(edges[1]));
    VEXKyExtendCurveEngine engine(GetFactory(), edge, ends[side]->GetMathPoint(), _isParametric);
    if (!engine.IsReady())
      continue;
    // The extremity was given as the engine's start, so at either end of the wire the growth is on
    // the Start side and the inner end stays put.
    engine.SetLengths(length, 0);
    grown.emplace_back(engine.ApplyLengths(), 1);
    parts.Append(grown.back());
    SetLength(_lengths[side], engine.GetLength(engine.Start));
    ReportJournal(engine, grown.back(), !isAnyLeft);
    others->GetDomain(1)->RemoveCell(edge);
  }
  // The copy is empty once all its edges were made anew, and then stays out of the assembly.
  if (others->GetDomain(1)->GetNumberOfCells() > 0)
    parts.InsertAt(1, others);
  VEXBody* result = Assemble(parts);
  // What was removed can only be told against the finished result, so this follows the assembly.
  ReportRemoved(*copies, result);
  return result;
}

/// Copies that something else stands for by now.
void VEXKyExtendCurveOpImpl::ReportRemoved(const VEXBodyDuplicate& copies, const VEXBody* result) {
  VEXListPtrVEXCell cells;
  _wire->GetAllCells(cells);
  VEXListPtrVEXGeometry removed;
  for (const VEXCell* cell : cells)
    if (auto* copy = static_cast<VEXCell*>(copies.GetImage(cell)); !copy->BelongsTo(result))
      removed.Append(copy);
  if (VEXHDKJournalList* journal = GetTopData()->GetJournal())
    journal->ReportDeletion(removed);
}

VEXBody* VEXKyExtendCurveOpImpl::Assemble(VEXListPtrVEXBody& parts) {
  const std::unique_ptr<VEXHybAssemble> whole(VEXCreateTopAssemble(GetFactory(), GetTopData(), parts));
  whole->SetSuppressMode(1);
  whole->SetSimplifyMode(1);
  whole->Run();
  return whole->GetResult();
}

void VEXKyExtendCurveOpImpl::ReportJournal(const VEXKyExtendCurveEngine& engine, const VEXBody* made, bool withEnd) {
  if (VEXHDKJournalList* journal = GetTopData()->GetJournal())
    engine.ReportJournal(journal, made, withEnd);
}

} // namespace

HRESULT VEXCreateTopKyExtendCurveOp(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXVertex* start,
                                    unsigned char isParametric, VEXKyExtendCurveOp*& made) {
  made = new VEXKyExtendCurveOpImpl(factory, data, wire, start, isParametric != 0);
  return S_OK;
}

void Remove(VEXKyExtendCurveOp* made) { delete made; }
