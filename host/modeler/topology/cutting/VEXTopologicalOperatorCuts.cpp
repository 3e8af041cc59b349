/*
 * Splits edges, tests whether cutting wires really divide a shell or body, and collects the wires
 * that cut a given domain. The two tests look at the free ends of the wires: an end that stops
 * inside a surface leaves the sides joined around it. The changes that split or copy an edge go to
 * the journal of the topological data, so that later steps can trace the new cells to the old one.
 */
#include "VEXTopologicalOperator.h"

#include <algorithm>

#include "VEXCellCopies.h"
#include "VEXEdgeParts.h"
#include "VEXTemporary.h"
#include "VEXTopCutting.h"
#include "VEXWireOnShell.h"

void VEXTopologicalOperator::SplitEdge(VEXEdge* edge, const VEXCrvParam& at, VEXListPtrVEXEdge& parts) {
  parts.RemoveAll();
  // The handle holds the edge while its pieces replace it, since the history below still refers to
  // it after it is removed from the factory.
  const VEXEdge_var kept(edge);
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  const double near = 1e-9 * std::abs(end.GetParam() - start.GetParam());
  // A place at or beyond an end gives no second piece, so the edge itself is the one part. With
  // parameters 0 to 10 the margin is 1e-8.
  if (at.GetParam() <= std::min(start, end).GetParam() + near ||
      at.GetParam() >= std::max(start, end).GetParam() - near) {
    parts.Append(edge);
    return;
  }
  std::vector<VEXEdge_var> pieces = VEXPartEdge(GetFactory(), edge, {at.GetParam()});
  if (edge->GetSense() < 0)
    std::reverse(pieces.begin(), pieces.end());
  // Asked before the replacement: a free edge has no domain to hold its pieces, so these are held
  // by the factory and the old edge is removed there.
  const bool standsAlone = edge->GetDomains().empty();
  VEXPutInPlaceOf(edge, {pieces.begin(), pieces.end()});
  for (const VEXEdge_var& piece : pieces)
    parts.Append(standsAlone ? GetFactory()->Hold<VEXEdge>(piece) : static_cast<VEXEdge*>(piece));
  if (standsAlone)
    GetFactory()->Remove(edge);
  VEXCellHistory history;
  for (VEXEdge* part : parts)
    history.Note(VEXHDKJournal::Division, edge, part);
  history.NoteBorders({parts.begin(), parts.end()});
  history.Write(GetTopData()->GetJournal());
}

VEXEdge* VEXTopologicalOperator::FullDuplicateCell(VEXEdge* edge) {
  VEXCellCopies copies(VEXShapeCopier::Geometry::Keep);
  VEXEdge* copy =
      GetFactory()->Hold<VEXEdge>(static_cast<VEXEdge*>(static_cast<VEXCell*>(copies.Copy(GetFactory(), edge))));
  copies.Report(GetTopData()->GetJournal());
  return copy;
}

int VEXTopologicalOperator::ShellDisconnectable(VEXShell* shell, VEXWire* wire, int& start, int& end) {
  VEXVertex *first = nullptr, *last = nullptr;
  wire->GetExtremities(first, last);
  const double near = GetFactory()->GetResolution();
  // An end without a vertex counts as passable. The result is 1 when neither end stops inside the
  // shell, and start and end tell which one does.
  start = !first || !VEXStopsInside(first, shell, near);
  end = !last || !VEXStopsInside(last, shell, near);
  return start && end;
}

int VEXTopologicalOperator::BodyDisconnectable(VEXBody* body, VEXBody* cut) {
  const std::vector<VEXWirePath> wires = VEXWirePath::AllOf(cut);
  const double near = GetFactory()->GetResolution();
  for (std::size_t i = 0; i < wires.size(); ++i) {
    if (wires[i].IsClosed())
      continue;
    for (const bool atStart : {true, false}) {
      const VEXWirePath::Step& step = atStart ? wires[i].GetSteps().front() : wires[i].GetSteps().back();
      // A first edge that is passed against its own sense begins the wire with its end vertex, and
      // a last one ends it with its start vertex.
      const VEXVertex* end =
          atStart == (step.orientation > 0) ? step.edge->GetStartVertex() : step.edge->GetEndVertex();
      bool meetsAnother = false;
      // An end that meets another wire of the same cut is no free end, even inside a face.
      for (std::size_t k = 0; k < wires.size(); ++k)
        meetsAnother |= k != i && wires[k].Find(end->GetMathPoint()).distance <= near;
      for (int k = 1; k <= body->GetNumberOfDomains() && !meetsAnother; ++k)
        if (body->GetDomain(k)->GetDimension() == 2 && VEXStopsInside(end, body->GetDomain(k), near))
          return 0;
    }
  }
  return !wires.empty();
}

void VEXTopologicalOperator::CreateWiresFromCuttings(VEXBody* body, VEXDomain* domain, VEXBody* into, int) {
  VEXCellHistory history;
  for (const VEXBody* cut : VEXTopCutting::GetActive(body))
    for (int i = 1; i <= cut->GetNumberOfDomains(); ++i) {
      if (cut->GetDomain(i)->GetDimension() != 1)
        continue;
      const VEXWirePath path(cut->GetDomain(i));
      VEXWirePath::Steps steps;
      std::vector<VEXWirePath::Steps> wires;
      // Unbroken runs of edges on the domain become wires of their own. If the first, second and
      // fourth of four edges lie on it, there are two wires, of two edges and of one.
      for (const VEXWirePath::Step& step : path.GetSteps()) {
        VEXListPtrVEXCell carriers;
        step.edge->GetSupportCells(body, carriers);
        const bool lies =
            std::any_of(carriers.begin(), carriers.end(), [&](const VEXCell* cell) { return cell->BelongsTo(domain); });
        if (lies)
          steps.push_back(step);
        else if (!steps.empty())
          wires.push_back(std::exchange(steps, {}));
      }
      if (!steps.empty())
        wires.push_back(steps);
      const VEXTemporary<VEXBody> made(VEXWirePath::MakeBody(GetFactory(), wires, history));
      for (int k = 1; made && k <= made->GetNumberOfDomains(); ++k)
        into->AddDomain(made->GetDomain(k));
    }
}

int IsEdgeDegenerate(VEXSoftwareConfiguration*, VEXEdge* edge, double tolerance) {
  if (!edge || !edge->GetCurve())
    return 1;
  VEXCrvParam start, end, at;
  edge->GetParams(start, end);
  const VEXMathPoint from = edge->GetCurve()->EvalPoint(start);
  // Comparing points along the edge with its start, and not just its two ends, keeps a closed edge
  // from passing for a degenerate one.
  for (int i = 1; i <= 20; ++i) {
    at.SetParam(i / 20.0, start, end);
    if (edge->GetCurve()->EvalPoint(at).DistanceTo(from) > tolerance)
      return 0;
  }
  return 1;
}
