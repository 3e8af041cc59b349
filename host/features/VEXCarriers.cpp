/*
 * Collects the geometry that a vertex's point or an edge's curve is defined on, then scans a body
 * for cells that have some of it as their own. Objects are compared by address, so equal geometry
 * held in another object doesn't count. Gathered points and edge curves are opened up while
 * collecting, and the curves of edges also while comparing.
 */
#include "VEXCarriers.h"

#include <algorithm>

#include "VEXEdgeCurve.h"
#include "VEXPoint.h"

namespace {

using Geometries = std::vector<const VEXGeometry*>;

void AddCurve(const VEXCurve* curve, Geometries& found) {
  found.push_back(curve);
  if (const auto* onSurface = dynamic_cast<const VEXPCurve*>(curve))
    found.push_back(onSurface->GetSurface());
  if (const auto* edgeCurve = dynamic_cast<const VEXEdgeCurve*>(curve))
    for (VEXCurve* member = edgeCurve->GetNext(); member; member = edgeCurve->GetNext(member))
      AddCurve(member, found);
}

void AddPoint(const VEXPoint* point, Geometries& found) {
  if (const auto* gathered = dynamic_cast<const VEXGatheredPoints*>(point))
    for (VEXPoint* one = gathered->GetNext(); one; one = gathered->GetNext(one))
      AddPoint(one, found);
  if (const auto* onCurve = dynamic_cast<const VEXPointOnCurve*>(point))
    AddCurve(onCurve->GetCurve(), found);
  if (const auto* onSurface = dynamic_cast<const VEXPointOnSurface*>(point))
    found.push_back(onSurface->GetSurface());
}

/// What a cell stands on, however deep.
Geometries FindSupports(const VEXCell* cell) {
  Geometries found;
  // Without a point null goes on to AddPoint, where every cast of it gives null and nothing is
  // added.
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(cell))
    AddPoint(dynamic_cast<const VEXPoint*>(vertex->GetGeometry()), found);
  if (const auto* edge = dynamic_cast<const VEXEdge*>(cell); edge && edge->GetCurve())
    AddCurve(edge->GetCurve(), found);
  // Still empty for a face, so the caller's loop doesn't even start.
  return found;
}

bool Carries(const VEXCell* cell, const Geometries& supports) {
  const auto isIn = [&](const VEXGeometry* one) {
    return std::find(supports.begin(), supports.end(), one) != supports.end();
  };
  const auto* edge = dynamic_cast<const VEXEdge*>(cell);
  const VEXEdgeCurve* curve = edge ? edge->GetCurve() : nullptr;
  // Faces are compared by their surface here; an edge without a curve comes this way too.
  if (!curve)
    return isIn(cell->GetGeometry());
  for (const VEXCurve* member = curve->GetNext(); member; member = curve->GetNext(member))
    if (isIn(member))
      return true;
  return isIn(curve);
}

} // namespace

std::vector<VEXCell*> VEXFindCarriers(const VEXCell* cell, const VEXBody* body) {
  std::vector<VEXCell*> carriers;
  const Geometries supports = body && cell ? FindSupports(cell) : Geometries();
  // Faces come before edges in the result: a vertex looks through dimensions 2 and 1, an edge
  // through 2 only.
  for (int dimension = 2; !supports.empty() && dimension > cell->GetDimension(); --dimension) {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, dimension);
    for (VEXCell* one : cells)
      if (Carries(one, supports))
        carriers.push_back(one);
  }
  return carriers;
}
