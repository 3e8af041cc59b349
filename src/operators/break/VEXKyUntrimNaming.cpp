/*
 * Turns an untrimmed body to the side of its input, then journals its cells under running numbers.
 * From level 3 up a result without faces goes a shorter way: its edge and ends are reported as
 * created from those of the input, and nothing is turned. Otherwise the turning comes first, even
 * when there is no journal. Faces of the result, or its edges when it has none, take the first
 * numbers; input edges or vertices of the result follow, if possible from the place nearest to the
 * origin.
 */
#include "VEXKyUntrimNaming.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "VEXHDKJournal.h"
#include "VEXKyBodyTools.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"

namespace {

const VEXLoop* GetOuterLoop(const VEXBody* body) {
  const auto* face = dynamic_cast<VEXFace*>(GetCells(body, 2)[1]);
  for (int i = 1; face && i <= face->GetNumberOfDomains(); ++i)
    if (face->GetDomain(i)->GetLocation() == 1)
      return face->GetDomain(i);
  return nullptr;
}

/// The vertex of the outline that is nearest to the origin, by which all others are counted.
VEXVertex* GetReferenceVertex(const VEXBody* body) {
  VEXVertex* nearest = nullptr;
  if (const VEXLoop* loop = GetOuterLoop(body))
    for (VEXCell* cell : loop->Collect(0)) {
      auto* vertex = static_cast<VEXVertex*>(cell);
      if (!nearest || vertex->GetMathPoint().DistanceTo({}) < nearest->GetMathPoint().DistanceTo({}))
        nearest = vertex;
    }
  return nearest;
}

/// Of the first face in the middle of its surface, or of the first edge at its lower end, as it stands in the body.
VEXMathVector GetTopologicalNormal(const VEXBody* body) {
  const VEXDomain* domain = body->GetDomain(1);
  const VEXCell* cell = domain ? domain->GetCell(1) : nullptr;
  if (!cell)
    return {};
  short sense = 1;
  const VEXGeometry* geometry = cell->GetGeometry(&sense);
  VEXMathVector normal;
  if (const auto* surface = dynamic_cast<const VEXSurface*>(geometry)) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    VEXSurParam middle;
    middle.SetParam(0.5, 0.5, limits);
    VEXMathDirection direction;
    surface->EvalNormal(middle, direction);
    normal = direction;
  } else if (const auto* curve = dynamic_cast<const VEXCurve*>(geometry)) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    normal = curve->EvalFirstDeriv(limits.GetLow());
  }
  // Both signs count: a cell reversed in its domain on a geometry that is itself reversed gives -1
  // * -1 = 1, so the vector stays as it was.
  return normal * (domain->GetCellOrientation(1) * sense);
}

void RotateTo(VEXListPtrVEXCell& cells, VEXCell* first) {
  // Places count from 1, hence the - 1: with place 3, a b c d becomes c d a b.
  if (const int place = cells.Locate(first); place > 1)
    std::rotate(cells.begin(), cells.begin() + place - 1, cells.end());
}

} // namespace

void VEXKyUntrimNaming::Report(const VEXBody* input, VEXBody* result) const {
  if (_level >= 3 && GetCells(result, 2).Size() == 0)
    ReportWire(input, result);
  else
    ReportFace(input, result);
}

/// Each end comes from the end of the input that lies on its side.
void VEXKyUntrimNaming::ReportWire(const VEXBody* input, const VEXBody* result) const {
  VEXHDKJournalList* journal = _data->GetJournal();
  if (!journal)
    return;
  struct Ends {
    VEXVertex* vertex[2] = {};
    double ratio[2] = {};
  };
  const auto find = [&](const VEXBody* body) {
    Ends ends;
    if (const auto* wire = dynamic_cast<VEXWire*>(body->GetDomain(1)))
      wire->GetExtremities(ends.vertex[0], ends.vertex[1]);
    for (const int i : {0, 1})
      if (ends.vertex[i])
        VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(result, _data, ends.vertex[i]->GetMathPoint(), ends.ratio[i]);
    return ends;
  };
  const Ends from = find(input), to = find(result);
  journal->ReportCreation(GetCells(input, 1)[1], GetCells(result, 1)[1]);
  if (from.vertex[0] && to.vertex[0]) {
    // Both ratios are measured on the result, so they compare even if the input runs the other
    // way: input ends at 0.8 and 0.2 against a first end at 0 make 0.8 < 0.2 false, and the second
    // input end is taken.
    const int first = std::abs(from.ratio[0] - to.ratio[0]) < std::abs(from.ratio[1] - to.ratio[0]) ? 0 : 1;
    journal->ReportCreation(from.vertex[first], to.vertex[0]);
    journal->ReportCreation(from.vertex[1 - first], to.vertex[1]);
  }
  journal->Tass();
}

bool VEXKyUntrimNaming::TurnLike(const VEXBody* input, VEXBody* result) const {
  // Perpendicular or zero vectors give 0 and count as alike, so nothing is turned.
  if (GetTopologicalNormal(input) * GetTopologicalNormal(result) >= 0)
    return false;
  if (_level >= 4) {
    result->GetDomain(1)->Invert();
    return true;
  }
  const VEXListPtrVEXCell faces = GetCells(result, 2);
  if (auto* face = dynamic_cast<VEXFace*>(faces[1]); face && faces.Size() == 1) {
    for (int i = 1; i <= face->GetNumberOfDomains(); ++i)
      face->GetDomain(i)->Invert();
    short sense = 1;
    VEXSurface* surface = face->GetSurface(&sense);
    face->SetSurface(surface, static_cast<short>(-sense));
  }
  return true;
}

VEXListPtrVEXCell VEXKyUntrimNaming::GetOuterBorders(const VEXBody* input) const {
  VEXListPtrVEXCell borders;
  if (const VEXLoop* loop = GetOuterLoop(input))
    for (VEXCell* edge : loop->Collect(1))
      borders.Append(edge);
  return borders;
}

VEXListPtrVEXCell VEXKyUntrimNaming::ChooseCells(const VEXBody* input, const VEXBody* result, VEXListPtrVEXCell& edges,
                                                 VEXCell*& start) const {
  // Below level 9 a global untrim numbers only the outer border, so edges of holes stay in the
  // list and are reported as kept.
  VEXListPtrVEXCell chosen = _isGlobal && _level < 9 ? GetOuterBorders(input) : edges;
  if (!_isGlobal) {
    RotateTo(chosen, start);
  } else if (chosen.Size() < 2) {
    chosen = GetCells(result, 0);
    start = GetReferenceVertex(result);
    RotateTo(chosen, start);
  }
  for (VEXCell* cell : chosen)
    edges.RemoveValue(cell);
  return chosen;
}

void VEXKyUntrimNaming::ReportFace(const VEXBody* input, VEXBody* result) const {
  const bool isTurned = TurnLike(input, result);
  VEXListPtrVEXCell edges = GetCells(input, 1);
  if (_level >= 9) {
    int count = 0;
    const std::unique_ptr<VEXEdge*[]> inner(GetInternalEdges(const_cast<VEXBody*>(input), count));
    for (int i = 0; i < count; ++i)
      edges.RemoveValue(inner[i]);
  }
  VEXHDKJournalList* journal = _data->GetJournal();
  if (!journal)
    return;
  VEXCell* start = nullptr;
  const VEXVertex* reference = GetReferenceVertex(result);
  const VEXLoop* outline = GetOuterLoop(input);
  for (VEXCell* cell : edges) {
    const auto* edge = static_cast<VEXEdge*>(cell);
    const short side = outline ? outline->GetCellOrientation(edge) : 0;
    // The vertex where the edge begins when the outline is walked in its own sense. Side 0 gives
    // none, so such an edge can't be the start.
    const VEXVertex* first = side > 0 ? edge->GetStartVertex() : side < 0 ? edge->GetEndVertex() : nullptr;
    if (!start && reference && first && first->GetMathPoint().DistanceTo(reference->GetMathPoint()) <= 0.001)
      start = cell;
  }
  // A lone edge gets no number and isn't reported as kept; a global untrim then numbers the
  // vertices of the result instead.
  if (edges.Size() <= 1)
    edges.RemoveAll();
  const VEXListPtrVEXGeometry nothing;
  int number = 0;
  const auto report = [&](VEXCell* cell) {
    const VEXHDKJournalInfo info(++number);
    journal->ReportCreation(nothing, cell, &info);
  };
  const VEXListPtrVEXCell faces = GetCells(result, 2), whole = faces.Size() > 0 ? faces : GetCells(result, 1);
  for (VEXCell* cell : whole)
    if (_level >= 9 || number == 0)
      report(cell);
  // Set anew because below level 9 only the first cell was reported: with 3 faces the next cell
  // gets 4 at either level.
  number = whole.Size();
  VEXListPtrVEXCell chosen = ChooseCells(input, result, edges, start);
  if (isTurned && _level >= 4 && result->GetDomain(1)->GetOrientation() == -1)
    std::reverse(chosen.begin(), chosen.end());
  // Reversing moves the start away from the front, so it is brought back: a b c d turned is d c b
  // a, then a d c b.
  RotateTo(chosen, start);
  for (VEXCell* cell : chosen)
    report(cell);
  for (VEXCell* edge : edges)
    journal->ReportKeeping(edge);
  journal->Tass();
}
