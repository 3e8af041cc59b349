/*
 * Edits bodies in place: wires and edges are cut at the border of a face, faces along a wire, and
 * edges or bodies are taken out. Both cutting methods go through one helper that splits an edge,
 * gives its parts position codes and puts them where the edge stood. They then write the split
 * into the journal of the context at once, without waiting for a result to be taken, and copy the
 * parts into plain arrays for the caller.
 */
#include "VEXTopologicalOperator.h"

#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAPI_InterCurveCurve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <algorithm>
#include <set>

#include "VEXCellHistory.h"
#include "VEXEdgeParts.h"
#include "VEXEdgeSearch.h"
#include "VEXFaceDisconnection.h"
#include "VEXFacePosition.h"
#include "VEXFaceStretches.h"
#include "VEXKernelBridge.h"

namespace {

struct Part {
  VEXEdge_var edge;
  short code;
};

// Finds the crossings on the edge's curve in the parameters of the surface, cuts there and judges
// the parts one by one. Without a crossing the edge itself is the only part and nothing is
// replaced.
std::vector<Part> SplitAtBorder(VEXGeoFactory* factory, VEXEdge* edge, VEXFace* face) {
  return VEXGuard([&] {
    const auto [low, high] = VEXRangeOf(edge);
    const Handle(Geom2d_Curve) on = VEXCurveInParameters(edge, face->GetSurface());
    const std::vector<double> at = VEXFindCrossings(on, low, high, face);
    std::vector<VEXEdge_var> pieces = at.empty() ? std::vector<VEXEdge_var>{edge} : VEXPartEdge(factory, edge, at);
    std::vector<Part> parts;
    for (const VEXEdge_var& piece : pieces) {
      VEXCrvParam from, to;
      piece->GetParams(from, to);
      // The cuts are at the crossings, so one point answers for a whole part: one from 2 to 6 is
      // judged at 4.
      const gp_Pnt2d middle = on->Value((from.GetParam() + to.GetParam()) / 2);
      parts.push_back({piece, static_cast<short>(VEXPositionOnFace(face, middle.X(), middle.Y()))});
    }
    if (pieces.size() > 1) {
      std::vector<VEXCell_var> cells(pieces.begin(), pieces.end());
      // The parts are in curve order, but an edge of negative sense is passed the other way. Only
      // this list is turned; the answer stays in curve order.
      if (edge->GetSense() < 0)
        std::reverse(cells.begin(), cells.end());
      VEXPutInPlaceOf(edge, cells);
    }
    return parts;
  });
}

void ReportSplit(VEXHDKJournalList* journal, VEXEdge* edge, const std::vector<Part>& parts) {
  VEXCellHistory history;
  std::vector<VEXCell*> made;
  for (const Part& part : parts) {
    // An uncut edge comes back as itself and counts as kept, not as divided.
    history.Note(part.edge == edge ? VEXHDKJournal::Keeping : VEXHDKJournal::Division, edge, part.edge);
    made.push_back(part.edge);
  }
  history.NoteBorders(made);
  history.Write(journal);
}

/// New lists for the caller, and how long they are.
template <class Cell> int Give(const std::vector<Part>& all, Cell**& parts, short*& codes) {
  // With no parts the arrays are still allocated, so the caller can free them in the same way.
  parts = new Cell*[all.size()];
  codes = new short[all.size()];
  for (std::size_t i = 0; i < all.size(); ++i) {
    parts[i] = all[i].edge;
    codes[i] = all[i].code;
  }
  return static_cast<int>(all.size());
}

} // namespace

void VEXTopologicalOperator::RemoveBody(VEXBody* body) { GetFactory()->Remove(body, 1, GetTopData()->GetJournal()); }

void VEXTopologicalOperator::ResetBoxes(VEXBody* body) {
  if (!body)
    body = _body;
  if (body)
    VEXShape(body);
}

int VEXTopologicalOperator::CalculatePosition(const VEXSurParam& param, VEXFace* face, VEXCell** border) {
  const int position = VEXPositionOnFace(face, param.GetU(), param.GetV());
  if (border)
    *border = nullptr;
  // Only a point on the border gets a cell: the nearest edge, and the earlier one when two are
  // equally far.
  if (position == 0 && border) {
    const VEXMathPoint point = face->GetSurface()->EvalPoint(param);
    double nearest = VEXMathInfinite;
    for (const auto& entry : face->GetBorders())
      if (const double distance = VEXSearch(static_cast<VEXEdge*>(entry.cell)).Find(point).distance;
          distance < nearest) {
        nearest = distance;
        *border = entry.cell;
      }
  }
  return position;
}

int VEXTopologicalOperator::SplitWire(VEXWire* wire, VEXFace* face, VEXCell**& parts, short*& codes) {
  std::vector<Part> all;
  // The edges are gathered before the first cut, because parts that take an edge's place change
  // the cells of the wire and their numbers.
  std::vector<VEXEdge_var> edges;
  for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
    edges.emplace_back(static_cast<VEXEdge*>(wire->GetCell(i)));
  for (VEXEdge* edge : edges) {
    const std::vector<Part> pieces = SplitAtBorder(GetFactory(), edge, face);
    ReportSplit(GetTopData()->GetJournal(), edge, pieces);
    all.insert(all.end(), pieces.begin(), pieces.end());
  }
  return Give(all, parts, codes);
}

int VEXTopologicalOperator::SplitEdge(VEXEdge* edge, VEXFace* face, VEXEdge**& parts, short*& codes, VEXLoop*, int) {
  // Keeps the edge alive for the report, which comes after its removal.
  const VEXEdge_var kept(edge);
  // Asked before the cut, since the parts then take over the edge's place in its domains.
  const bool standsAlone = edge->GetDomains().empty();
  const std::vector<Part> all = SplitAtBorder(GetFactory(), edge, face);
  for (const Part& part : all)
    if (standsAlone)
      GetFactory()->Hold<VEXEdge>(part.edge);
  if (standsAlone && all.size() > 1)
    GetFactory()->Remove(edge);
  ReportSplit(GetTopData()->GetJournal(), edge, all);
  return Give(all, parts, codes);
}

void VEXTopologicalOperator::DestroyEdge(VEXEdge* edge) {
  if (!edge)
    return;
  const VEXEdge_var kept(edge);
  // Goes over a copy of the list, as taking the edge out of a domain can change the original.
  for (VEXDomain* domain : std::vector(edge->GetDomains()))
    domain->RemoveCell(edge);
  GetFactory()->Remove(edge, 1, GetTopData()->GetJournal());
}

void VEXTopologicalOperator::RecalculateTouched(VEXFace* face) {
  if (face)
    VEXGuard([&] { VEXShape(face); });
}

int VEXTopologicalOperator::DisconnectFace(VEXFace* face, VEXBody* wire) {
  return VEXGuard([&] { return VEXFaceDisconnection(GetFactory(), face, wire).Run(GetTopData()->GetJournal()); });
}
