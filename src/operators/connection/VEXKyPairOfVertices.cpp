/*
 * Derives the orientations of two meeting curve ends from vertex and edge, and compares pairs by
 * their points alone.
 */
#include "VEXKyPairOfVertices.h"

#include "VEXKyBorderOrientation.h"

void VEXKyPairOfVertices::Side::SetVertexAndEdge(VEXVertex* newVertex, VEXEdge* newEdge, short sideThatTurns) {
  vertex = newVertex;
  edge = newEdge;
  onCurve = material = 1;
  if (!vertex || !edge)
    return;
  // The first side passes 1 and the second -1, so a vertex on side 1 of its edge gives -1 for the
  // first and 1 for the second.
  const short way = vertex->GetSide(edge) == sideThatTurns ? -1 : 1;
  const auto* onItsCurve = dynamic_cast<const VEXPointOnCurve*>(point);
  material = way * VEXKyGetOrientationOnEdge(edge, nullptr);
  onCurve = way * VEXKyGetOrientationOnEdge(edge, onItsCurve ? onItsCurve->GetCurve() : nullptr);
}

int VEXKyPairOfVertices::IsEqualTo(const VEXKyPairOfVertices* other) const {
  if (!other || !other->GetPoint1() || !other->GetPoint2())
    return 0;
  return (GetPoint1() == other->GetPoint1() && GetPoint2() == other->GetPoint2()) ||
         (GetPoint1() == other->GetPoint2() && GetPoint2() == other->GetPoint1());
}
