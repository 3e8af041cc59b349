/*
 * Wraps an operator that offsets a body by four values, and reports the deviation and degrees that
 * came out. The constructor creates this inner operator, the setters pass new values on to it, and
 * Run or LightRun makes a body that Measure then examines. Without a factory or a body there is no
 * inner operator, and the result stays null.
 */
#include "VEXKyOffsetOper.h"

#include <memory>

#include "VEXKyTopologicalContext.h"
#include "VEXTopCreation.h"
#include "VEXTopoFrFOffset.h"

VEXKyOffsetOper::VEXKyOffsetOper(VEXGeoFactory* factory, VEXBody* body, double* offsets, double tolerance,
                                 double maxDegreeU, double maxDegreeV, int option, VEXTopData* data)
    : _factory(factory), _tolerance(tolerance), _degreeU(maxDegreeU), _degreeV(maxDegreeV) {
  // The four values are read before factory and body are checked, so the array must be there even
  // when those are null.
  std::copy(offsets, offsets + 4, _offsets);
  if (!factory || !body)
    return;
  const VEXKyTopologicalContext context(data);
  _offset = VEXCreateTopoFrFOffset(factory, context, body, _offsets, tolerance, option, 1);
  SetMaxDegree(maxDegreeU, maxDegreeV);
}

VEXKyOffsetOper::~VEXKyOffsetOper() { Remove(_offset); }

void VEXKyOffsetOper::SetMaxDegree(double u, double v) {
  _degreeU = u;
  _degreeV = v;
  // The conversion cuts off fractions, so 5.9 asks for degree 5 while _degreeU keeps 5.9 until a
  // run measures it.
  if (_offset)
    _offset->SetMaxDegree(static_cast<int>(u), static_cast<int>(v));
}

void VEXKyOffsetOper::SetOffsetValues(double* four) {
  std::copy(four, four + 4, _offsets);
  if (_offset)
    _offset->SetOffsetValues(_offsets);
}

void VEXKyOffsetOper::SetTolerance(double tolerance) {
  _tolerance = tolerance;
  if (_offset)
    _offset->SetTolerance(tolerance);
}

void VEXKyOffsetOper::Run() {
  _result = nullptr;
  if (!_offset)
    return;
  _offset->Run();
  _result = _offset->GetResult();
  Measure();
}

void VEXKyOffsetOper::LightRun() {
  if (!_offset)
    return;
  _result = nullptr;
  const VEXTemporary<VEXSurface> surface(_offset->GetSurface());
  if (!surface)
    return;
  const VEXKyTopologicalContext context;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(_factory, context, surface, limits));
  skin->Run();
  _result = skin->GetResult();
  Measure();
}

void VEXKyOffsetOper::Measure() {
  VEXListPtrVEXCell faces;
  if (_result)
    _result->GetAllCells(faces, 2);
  // A body without faces counts as no result, and tolerance and degrees keep their earlier values.
  if (!faces.Size()) {
    _result = nullptr;
    return;
  }
  // From here on the member holds the reached deviation. It is not passed back to the inner
  // operator, so a second run is not governed by it.
  _tolerance = _offset->GetDeviation();
  const VEXSurface* surface = static_cast<VEXFace*>(faces[1])->GetSurface();
  if (surface && surface->GetKnotVectorU())
    _degreeU = surface->GetKnotVectorU()->GetDegree();
  if (surface && surface->GetKnotVectorV())
    _degreeV = surface->GetKnotVectorV()->GetDegree();
}

VEXBody* VEXKyOffsetOper::GetResult(double* deviation, double* degreeU, double* degreeV) {
  for (const auto& [out, value] : {std::pair{deviation, _tolerance}, {degreeU, _degreeU}, {degreeV, _degreeV}})
    if (out)
      *out = value;
  return _result;
}
