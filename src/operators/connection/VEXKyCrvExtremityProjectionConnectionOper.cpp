/*
 * Looks for an edge of the second body near each free end of the first body's wires. Run first
 * lets AreNear compare the boxes of the wires, then asks FindEdge for each end and stores the hits
 * in the order found. GetNextPairOfVertexAndEdge walks that list without a cursor of its own: the
 * pair passed in marks the position.
 */
#include "VEXKyCrvExtremityProjectionConnectionOper.h"

#include <algorithm>

#include "VEXKyBoxTest.h"
#include "VEXTopMeasures.h"
#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

namespace {

VEXListPtrVEXDomain GetWires(const VEXBody* body) {
  VEXListPtrVEXDomain wires;
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    if (body->GetDomain(i)->GetDimension() == 1)
      wires.Append(body->GetDomain(i));
  return wires;
}

/// The edge of a body that is nearest to a vertex; null when none is within the tolerance.
VEXEdge* FindEdge(VEXVertex* vertex, VEXBody* body, double tolerance) {
  VEXGeoFactory* factory = vertex->GetContainer();
  VEXBody* alone = nullptr;
  // The distance is measured between bodies, so the vertex is wrapped in one of its own.
  CreateBodyFromCell(factory, vertex, 0, alone);
  const VEXTemporary<VEXBody> end(alone);
  VEXEdge* edge = nullptr;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXDistanceMinBodyBody> distance(VEXCreateDistanceMinTopo(factory, nullptr, end, body, 1));
    VEXCell *ofEnd = nullptr, *ofBody = nullptr;
    if (distance->GetDistance() > tolerance)
      return;
    distance->GetSupportCells(ofEnd, ofBody);
    edge = dynamic_cast<VEXEdge*>(ofBody);
    VEXListPtrVEXEdge around;
    // The nearest cell may be a vertex of the body instead of an edge. The first edge around it
    // then stands for it, so an end that touches a corner gives one pair, not one for each edge
    // there.
    if (auto* corner = dynamic_cast<VEXVertex*>(ofBody)) {
      GetEdges(corner, body, around);
      edge = around[1];
    }
  });
  return edge;
}

} // namespace

bool VEXKyCrvExtremityProjectionConnectionOper::AreNear() const {
  for (const VEXDomain* wire : GetWires(_bodies[0]))
    for (const VEXDomain* other : GetWires(_bodies[1]))
      if (VEXKyMayMeet(wire, other, _mode == 1 ? _tolerance : 0))
        return true;
  return false;
}

void VEXKyCrvExtremityProjectionConnectionOper::Run() {
  _found.clear();
  _areNeighbors = 0;
  if (!HasBodies() || !AreNear())
    return;
  for (const VEXDomain* wire : GetWires(_bodies[0])) {
    VEXListPtrVEXCell ends;
    VEXTopBodyTools::GetDomainBoundingCells(wire, 0, ends);
    for (VEXCell* end : ends)
      if (VEXEdge* edge = FindEdge(static_cast<VEXVertex*>(end), _bodies[1], _tolerance))
        _found.emplace_back(static_cast<VEXVertex*>(end), edge);
  }
  _areNeighbors = !_found.empty();
}

unsigned char VEXKyCrvExtremityProjectionConnectionOper::GetNextPairOfVertexAndEdge(VEXVertex*& vertex,
                                                                                    VEXEdge*& edge) const {
  auto next = _found.begin();
  if (vertex && edge) {
    next = std::find(_found.begin(), _found.end(), std::pair(vertex, edge));
    // Steps on only when the pair was found. An unknown pair, like the last one, ends up at the
    // end, which answers 0 and leaves both arguments as they were.
    next += next != _found.end();
  }
  if (next == _found.end())
    return 0;
  std::tie(vertex, edge) = *next;
  return 1;
}
