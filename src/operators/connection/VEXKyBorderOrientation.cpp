/*
 * Works out how curves, edges, loops and surfaces run against each other as products of signs,
 * without keeping any state.
 */
#include "VEXKyBorderOrientation.h"

namespace {
// Whatever isn't -1 counts as 1, so that a 0 can't wipe out a product.
short SignOf(short orientation) { return orientation == -1 ? -1 : 1; }
} // namespace

short VEXKyGetOrientationOnEdge(const VEXEdge* edge, const VEXCurve* member) {
  short onCurve = 1;
  const VEXEdgeCurve* curve = edge->GetCurve(&onCurve);
  const short inCurve = curve && member ? curve->GetRelativeOrientation(member) : short(1);
  return SignOf(onCurve) * SignOf(inCurve);
}

short VEXKyGetOrientationOfBorder(const VEXEdge* edge, const VEXFace* face, const VEXCurve* member, short side) {
  return VEXKyGetOrientationOnEdge(edge, member) * VEXKyGetOrientationOnSurface(face) * SignOf(side);
}

short VEXKyGetOrientationOnSurface(const VEXFace* face) {
  short onSurface = 1;
  face->GetSurface(&onSurface);
  return SignOf(onSurface);
}

short VEXKyGetSideOfBorder(const VEXEdge* edge, const VEXFace* face, const VEXCurve* member) {
  const short first = edge->GetSide(face), second = static_cast<short>(-first);
  // The opposite side is taken only if its curve is the member and that of the first side isn't;
  // otherwise the first side stands.
  return edge->GetPCurve(face, first) != member && edge->GetPCurve(face, second) == member ? second : first;
}
