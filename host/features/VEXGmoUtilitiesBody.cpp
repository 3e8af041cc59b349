/*
 * Judges a wire by its vertices: an end has one edge, a joint two that must meet smoothly, and a
 * third edge means a branch, which is refused.
 */
#include "VEXGmoUtilitiesBody.h"

#include "VEXTangentPropagation.h"

int VEXGmoUtilitiesBody::IsAContinuousWire(const VEXGeoFactory_var&, const VEXBody_var& body) {
  if (!body || body->GetNumberOfDomains() != 1 || body->GetDimension() != 1)
    return 0;
  VEXListPtrVEXCell vertices;
  body->GetAllCells(vertices, 0);
  for (const VEXCell* vertex : vertices) {
    VEXListPtrVEXCell edges;
    vertex->GetUsers(body, edges);
    if (edges.Size() > 2 || (edges.Size() == 2 && !VEXTangentPropagation::AreSmooth(edges[1], edges[2], vertex)))
      return 0;
  }
  return 1;
}
