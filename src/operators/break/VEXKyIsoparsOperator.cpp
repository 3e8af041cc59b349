#include "VEXKyIsoparsOperator.h"

#include "VEXKyProjectionOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUntakenBodies.h"
#include "VEXXHContext.h"

struct VEXKyIsoparsOperator::State {
  void AddLines(VEXFace*);
  void AddLine(VEXSurface*, const VEXSurParam& from, const VEXSurParam& to);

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

void VEXKyIsoparsOperator::State::AddLine(VEXSurface* surface, const VEXSurParam& from, const VEXSurParam& to) {
  const VEXTemporary<VEXPLine> line(factory->CreatePLine(surface, from, to));
  VEXEdge* edge = nullptr;
  const VEXTemporary<VEXBody> wire(CreateEdgeFromCurve(factory, line, edge, body, data), 1);
  VEXKyProjectionOper pieces(factory, body, wire, data);
  pieces.Run();
  for (VEXBody* piece : pieces.GetResult2())
    results.Add(piece);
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
  for (int i = 1; i <= u->GetNumberOfKnots(); ++i)
    if (const double at = u->GetKnot(i); at >= low[0] && at <= high[0])
      AddLine(surface, surface->CreateParam(at, low[1]), surface->CreateParam(at, high[1]));
  for (int i = 1; i <= v->GetNumberOfKnots(); ++i)
    if (const double at = v->GetKnot(i); at >= low[1] && at <= high[1])
      AddLine(surface, surface->CreateParam(low[0], at), surface->CreateParam(high[0], at));
}

void VEXKyIsoparsOperator::Run() {
  VEXListPtrVEXCell faces;
  if (_state->factory && _state->body)
    _state->body->GetAllCells(faces, 2);
  for (VEXCell* face : faces)
    _state->AddLines(static_cast<VEXFace*>(face));
}

VEXListPtrVEXBody VEXKyIsoparsOperator::GetResult() { return _state->results.Take(); }
