/*
 * Draws the knot lines of each face of a body and collects them as separate wires. Run passes the
 * faces to AddLines, which picks the knots within the limits of the face and calls AddLine for
 * each. AddLine makes an edge over the full range of the face, lays it on that face, and splits
 * what is left into pieces. All of them gather in the shared state until GetResult takes them.
 */
#include "VEXKyIsoparsOperator.h"

#include "VEXHybProject.h"
#include "VEXKyProjectionOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUntakenBodies.h"
#include "VEXXHContext.h"

struct VEXKyIsoparsOperator::State {
  void AddLines(VEXFace*);
  void AddLine(VEXFace*, const VEXSurParam& from, const VEXSurParam& to);

  VEXGeoFactory* factory;
  VEXTopData* data;
  VEXBody_var body;
  VEXKyUntakenBodies results;
};

VEXKyIsoparsOperator::VEXKyIsoparsOperator(VEXGeoFactory* factory, VEXTopData* data, const VEXBody_var& body, int)
    : _state(std::make_shared<State>()) {
  _state->factory = factory;
  _state->data = data;
  _state->body = body;
}

void VEXKyIsoparsOperator::State::AddLine(VEXFace* face, const VEXSurParam& from, const VEXSurParam& to) {
  VEXXHContext::Run([&] {
    const VEXTemporary<VEXPLine> line(factory->CreatePLine(face->GetSurface(), from, to));
    VEXEdge* edge = nullptr;
    const VEXTemporary<VEXBody> whole(CreateEdgeFromCurve(factory, line, edge), 1);
    if (!whole) // at a pole
      return;
    const std::unique_ptr<VEXHybProject> pose(VEXCreateTopPoseSur(factory, data, whole, body));
    pose->SetCoveredFaces(face); // what runs beside its face is no line of the body
    pose->Run();
    const VEXTemporary<VEXBody> wire(pose->GetResult(), 1);
    // The wire already lies on the body; it is projected once more because this operator hands
    // back a separate body for each domain, as when a hole in the face cuts the line in two.
    VEXKyProjectionOper pieces(factory, body, wire, data);
    pieces.Run();
    for (VEXBody* piece : pieces.GetResult2())
      results.Add(piece);
  });
}

/// None when the face has no limits or its surface no knots.
void VEXKyIsoparsOperator::State::AddLines(VEXFace* face) {
  VEXSurface* surface = face->GetSurface();
  const VEXKnotVector *u = surface ? surface->GetKnotVectorU() : nullptr,
                      *v = surface ? surface->GetKnotVectorV() : nullptr;
  VEXSurLimits limits;
  if (!u || !v || !VEXXHContext::Run([&] { face->GetLimits(limits); }) || limits.GetStatus() != 0)
    return;
  double low[2], high[2];
  limits.GetExtremities(low[0], low[1], high[0], high[1]);
  // Both limits count as inside. With knots 0, 1, 2, 5 and a face from 1 to 3, lines are made at 1
  // and 2, each over the whole V range of the face.
  for (int i = 1; i <= u->GetNumberOfKnots(); ++i)
    if (const double at = u->GetKnot(i); at >= low[0] && at <= high[0])
      AddLine(face, surface->CreateParam(at, low[1]), surface->CreateParam(at, high[1]));
  for (int i = 1; i <= v->GetNumberOfKnots(); ++i)
    if (const double at = v->GetKnot(i); at >= low[1] && at <= high[1])
      AddLine(face, surface->CreateParam(low[0], at), surface->CreateParam(high[0], at));
}

void VEXKyIsoparsOperator::Run() {
  VEXListPtrVEXCell faces;
  if (_state->factory && _state->body)
    _state->body->GetAllCells(faces, 2);
  for (VEXCell* face : faces)
    _state->AddLines(static_cast<VEXFace*>(face));
}

VEXListPtrVEXBody VEXKyIsoparsOperator::GetResult() { return _state->results.Take(); }
