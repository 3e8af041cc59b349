/*
 * Pairs up vertices of two groups of edges whose points lie close enough together. Run collects
 * the edges, gives up early when a box test rules out a meeting, and narrows the vertices of each
 * edge before Compare measures them. Compare adds what it accepts to _pairs, which
 * GetNextPairOfVertices then walks.
 */
#include "VEXKyCrvConnectionOper.h"

#include <algorithm>

#include "VEXKyBoxTest.h"

int VEXKyCrvConnectionOper::GetNextPairOfVertices(VEXKyPairOfVertices*& pair) const {
  return _areNeighbors ? _pairs.GetNext(pair) : 0;
}

namespace {

/// Of an edge; with others given, only those among them.
VEXListPtrVEXBaseUnknown GetVertices(const VEXCell* edge, const VEXListPtrVEXCell* among) {
  VEXListPtrVEXBaseUnknown vertices;
  for (const VEXCellIterator::Entry& border : edge->GetBorders())
    if (border.cell && (!among || among->Locate(border.cell)))
      vertices.Append(border.cell);
  return vertices;
}

} // namespace

void VEXKyCrvConnectionOper::Run() {
  _pairs.DropAll();
  _areNeighbors = 0;
  const VEXListPtrVEXCell edges1 = GetSearched(0, 1), edges2 = GetSearched(1, 1);
  if (!VEXKyMayMeet(edges1, edges2, _mode == 1 ? _tolerance : 0))
    return;
  // With bodies, only the vertices that bound a one-dimensional domain take part, so a vertex
  // between two edges of the same wire gives no pair. Without bodies these lists stay empty and
  // GetVertices is given null instead.
  VEXListPtrVEXCell ends[2];
  for (int side = 0; side < 2 && HasBodies(); ++side)
    for (int i = 1; i <= _bodies[side]->GetNumberOfDomains(); ++i)
      if (const VEXDomain* domain = _bodies[side]->GetDomain(i); domain->GetDimension() == 1) {
        VEXListPtrVEXCell some;
        VEXTopBodyTools::GetDomainBoundingCells(domain, 0, some);
        ends[side].Append(some);
      }
  for (VEXCell* edge1 : edges1)
    for (VEXCell* edge2 : edges2) {
      VEXListPtrVEXBaseUnknown vertices1 = GetVertices(edge1, HasBodies() ? &ends[0] : nullptr),
                               vertices2 = GetVertices(edge2, HasBodies() ? &ends[1] : nullptr), kept1, kept2;
      // Both neighbours must be set to replace the search; one alone is ignored and FilterSubCells
      // chooses.
      if (HasCells() && _neighbors[0] && _neighbors[1]) {
        kept1.Append(_neighbors[0]);
        kept2.Append(_neighbors[1]);
      } else if (HasCells()) {
        FilterSubCells(&vertices1, &vertices2, &kept1, &kept2);
      } else {
        kept1 = vertices1, kept2 = vertices2;
      }
      Compare(static_cast<VEXEdge*>(edge1), kept1, static_cast<VEXEdge*>(edge2), kept2);
    }
  _areNeighbors = !_pairs.IsEmpty();
}

bool VEXKyCrvConnectionOper::AreNear(const VEXPoint* point1, const VEXPoint* point2, const VEXEdge* edge1,
                                     const VEXEdge* edge2) const {
  const double distance = point1->GetMathPoint().DistanceTo(point2->GetMathPoint());
  // Coinciding points pass in each mode, and in modes other than 0 and 1 nothing else does. In
  // mode 0, edges of length 10 and 4 allow any distance below 0.4; in mode 1 a distance equal to
  // the tolerance still counts.
  if (distance < _resolution)
    return true;
  return _mode == 1   ? distance <= _tolerance
         : _mode == 0 ? distance < 0.1 * std::min(edge1->GetLength(), edge2->GetLength())
                      : false;
}

void VEXKyCrvConnectionOper::Compare(VEXEdge* edge1, const VEXListPtrVEXBaseUnknown& vertices1, VEXEdge* edge2,
                                     const VEXListPtrVEXBaseUnknown& vertices2) {
  const auto getPoint = [](const VEXVertex* vertex, const VEXEdge* edge) -> VEXPoint* {
    // A side of 0 yields no point, so a cell that is no vertex, or has no side on this edge, is
    // skipped.
    const short side = vertex ? vertex->GetSide(edge) : short(0);
    return side ? vertex->GetPointOnEdge(edge, side) : nullptr;
  };
  for (VEXBaseUnknown* one : vertices1)
    for (VEXBaseUnknown* other : vertices2) {
      auto *vertex1 = dynamic_cast<VEXVertex*>(one), *vertex2 = dynamic_cast<VEXVertex*>(other);
      VEXPoint *point1 = getPoint(vertex1, edge1), *point2 = getPoint(vertex2, edge2);
      if (!point1 || !point2)
        continue;
      // With _common set, modes other than 1 accept the pair unmeasured; mode 1 measures it all
      // the same.
      const bool isKnown = _common && _mode != 1;
      if (!isKnown && !AreNear(point1, point2, edge1, edge2))
        continue;
      auto pair = std::make_unique<VEXKyPairOfVertices>(point1, point2);
      pair->SetEdgeCurve1(edge1->GetCurve());
      pair->SetEdgeCurve2(edge2->GetCurve());
      pair->SetVertexAndEdge1(vertex1, edge1);
      pair->SetVertexAndEdge2(vertex2, edge2);
      _pairs.Add(std::move(pair));
    }
}
