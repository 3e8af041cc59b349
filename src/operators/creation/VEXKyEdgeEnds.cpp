/*
 * Tells where and which way a curve leaves an edge, and looks for the neighbour at a vertex from
 * the last edge to the first.
 */
#include "VEXKyEdgeEnds.h"

#include "VEXKyTopologyServices.h"

VEXKyEdgeEnd GetEdgeEnd(const VEXEdge* edge, bool atStart) {
  if (!edge || !edge->GetCurve() || !(atStart ? edge->GetStartVertex() : edge->GetEndVertex()))
    return {};
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  const VEXCrvParam &at = atStart ? start : end, &other = atStart ? end : start;
  // Away from the other end: with the ends at 2 and 5, the start gives -1 and the end 1.
  return {edge->GetCurve(), at, at < other ? -1 : 1};
}

VEXEdge* FindContiguousEdge(VEXVertex* vertex, const VEXEdge* edge, VEXBody* body) {
  VEXListPtrVEXEdge edges;
  if (edge)
    GetEdges(vertex, body, edges);
  for (int i = edges.Size(); i > 0; --i)
    if (edges[i] != edge && edges[i]->GetLength() > body->GetContainer()->GetResolution()) // else a tip
      return edges[i];
  return nullptr;
}
