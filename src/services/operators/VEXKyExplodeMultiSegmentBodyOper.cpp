/*
 * Counts the edges and faces of the body, hands it to the operator for surface patches if it has a
 * face and to the one for curve arcs otherwise, and keeps the resulting bodies.
 */
#include "VEXKyExplodeMultiSegmentBodyOper.h"

#include "VEXKyExplodeMultiArcCurveOper.h"

void VEXKyExplodeMultiSegmentBodyOper::Run() {
  VEXListPtrVEXCell edges, faces;
  if (_factory && _body) {
    _body->GetAllCells(edges, 1);
    _body->GetAllCells(faces, 2);
    // One matching count is enough, so a single face passes with its four edges.
    if (edges.Size() != 1 && faces.Size() != 1)
      return;
  }
  if (faces.Size() > 0) {
    VEXKyExplodeMultiPatchSurfaceOper explode(_factory, _body, _mode);
    explode.Run();
    explode.GetResult(_results);
  } else {
    VEXKyExplodeMultiArcCurveOper explode(_factory, _body);
    explode.Run();
    explode.GetResult(_results);
  }
}

short VEXKyExplodeMultiSegmentBodyOper::GetResult(VEXListPtrVEXBody& bodies) const {
  bodies = _results;
  return bodies.Size() > 0;
}
