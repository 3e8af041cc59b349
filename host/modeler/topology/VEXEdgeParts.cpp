/*
 * Cuts an edge at given parameters and puts the pieces into the domains that held it. The pieces
 * share the geometry of the edge and, at each cut, one vertex, so they stay connected. They come
 * in rising parameter order whatever the sense of the edge, and the replacement relies on that
 * order.
 */
#include "VEXEdgeParts.h"

#include <BRep_Builder.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXKernelBridge.h"

VEXEdgeRange VEXRangeOf(const VEXEdge* edge) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  // The braces matter: this form returns values, while the one with two arguments would return
  // references to temporaries.
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  return {low, high};
}

std::vector<VEXEdge_var> VEXPartEdge(VEXGeoFactory* factory, const VEXEdge* edge, const std::vector<double>& at) {
  const auto [low, high] = VEXRangeOf(edge);
  // The cuts must rise and lie between low and high, as nothing sorts them here. A range of 0 to
  // 10 cut at 3 and 7 gives the bounds 0, 3, 7, 10 and three pieces.
  std::vector<double> bounds = {low};
  bounds.insert(bounds.end(), at.begin(), at.end());
  bounds.push_back(high);
  const TopoDS_Edge shape = TopoDS::Edge(VEXShape(edge));
  const bool along = edge->GetSense() > 0;
  BRep_Builder builder;
  std::vector<TopoDS_Vertex> corners = {
      TopoDS::Vertex(VEXShape(along ? edge->GetStartVertex() : edge->GetEndVertex()))};
  for (const double t : at)
    builder.MakeVertex(corners.emplace_back(), VEXToKernel(edge->GetCurve()->EvalPoint({t, 0, 0})), 1e-7);
  corners.push_back(TopoDS::Vertex(VEXShape(along ? edge->GetEndVertex() : edge->GetStartVertex())));
  std::vector<VEXEdge_var> pieces;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    TopoDS_Edge piece = TopoDS::Edge(shape.EmptyCopied());
    builder.Add(piece, corners[i].Oriented(TopAbs_FORWARD));
    builder.Add(piece, corners[i + 1].Oriented(TopAbs_REVERSED));
    builder.Range(piece, bounds[i], bounds[i + 1]);
    pieces.emplace_back(VEXCellOf(factory, piece));
    pieces.back()->SetSense(edge->GetSense());
    pieces.back()->TakeMembersOf(edge);
    // Taken last, so that the count includes whatever setting the sense and the members adds to
    // it.
    pieces.back()->ShapeSeen() = pieces.back()->GetChangeCount();
  }
  return pieces;
}

void VEXPutInPlaceOf(VEXCell* old, const std::vector<VEXCell_var>& parts) {
  // Holds the old cell while its domains let go of it. The loop below runs over a copy of the
  // list, which removing cells may change.
  const VEXCell_var kept(old);
  for (VEXDomain* domain : std::vector(old->GetDomains())) {
    // The domain is emptied and filled anew to keep its order. Where it passes the old cell
    // backwards, the parts go in reversed: A, old, B becomes A, p2, p1, B.
    std::vector<std::pair<VEXCell_var, short>> cells;
    for (int i = 1; i <= domain->GetNumberOfCells(); ++i) {
      VEXCell* cell = domain->GetCell(i);
      const short orientation = domain->GetCellOrientation(i);
      if (cell != old)
        cells.emplace_back(cell, orientation);
      else if (orientation > 0)
        for (const VEXCell_var& part : parts)
          cells.emplace_back(part, orientation);
      else
        for (auto part = parts.rbegin(); part != parts.rend(); ++part)
          cells.emplace_back(*part, orientation);
    }
    while (domain->GetNumberOfCells() > 0)
      domain->RemoveCell(domain->GetCell(1));
    for (const auto& [cell, orientation] : cells)
      domain->AddCell(cell, 1, orientation);
  }
}
