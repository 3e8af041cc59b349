/*
 * Holds the request, checks it and picks the way to carry it out. The constructors fix the
 * dimension, 1 for a wire and 2 for a face, and Run combines it with the type to choose between
 * ExtendWire, ExtendFace and CreateStrip. These leave the gained length behind for GetLength, so
 * the getters make sense only after Run.
 */
#include "VEXKyExtendOper.h"

#include <cmath>

#include "VEXKyJournalServices.h"
#include "VEXXHContext.h"

VEXKyExtendOper::VEXKyExtendOper(VEXGeoFactory* factory, VEXBody* body, VEXBody* second, int type, double value,
                                 VEXSurParam* at, int report)
    : _factory(factory), _body(body), _second(second), _dimension(2), _type(type), _report(report), _value(value),
      _surfaceParam(at) {}

VEXKyExtendOper::VEXKyExtendOper(VEXGeoFactory* factory, VEXBody* body, int type, double value, VEXCrvParam* at,
                                 int report)
    : _factory(factory), _body(body), _dimension(1), _type(type), _report(report), _value(value), _curveParam(at) {}

VEXKyExtendOper::VEXKyExtendOper(VEXGeoFactory* factory, VEXBody* body, int type, VEXCrvParam* at, VEXCurveSide side,
                                 double length, int bothSides, int report)
    : _factory(factory), _body(body), _dimension(1), _type(type), _report(report), _extrapolation(length),
      _curveParam(at), _side(side), _bothSides(bothSides) {}

VEXKyExtendOper::VEXKyExtendOper(VEXGeoFactory* factory, VEXBody* body, int type, VEXSurParam* at, VEXSurfaceSide side,
                                 double length, int bothSides, int report)
    : _factory(factory), _body(body), _dimension(2), _type(type), _report(report), _extrapolation(length),
      _surfaceParam(at), _side(side), _bothSides(bothSides) {}

void VEXKyExtendOper::Run() {
  _untaken = nullptr;
  _result = nullptr;
  _length = 0;
  const VEXDomain* domain = _body ? _body->GetDomain(1) : nullptr;
  const bool changesGeometry = _type == 1 || _type == 5;
  // A value of 0 stops the strips and the tangent but not types 1 and 5, since the constructors
  // that take a side leave the value at 0 and carry a length instead.
  if (!_factory || !domain || !domain->GetCell(1) || !std::isfinite(_value) || !std::isfinite(_extrapolation) ||
      (_value == 0 && !changesGeometry) || (_dimension == 2 && domain->GetNumberOfCells() > 1))
    return;
  VEXXHContext::Run([&] { _result = _dimension == 1 ? ExtendWire() : changesGeometry ? ExtendFace() : CreateStrip(); });
  _untaken = std::make_shared<VEXTemporary<VEXBody>>(_result, 1);
}

VEXBody* VEXKyExtendOper::GetResult() {
  // The temporary is shared among copies of the operator, so taking the result through one of them
  // keeps the body alive for the others too.
  if (_untaken)
    _untaken->Keep();
  return _result;
}

double* VEXKyExtendOper::GetLength() const {
  if (_report == 0)
    return nullptr;
  // With a resolution of 0.001, -0.0004 is told as 0, while -2 keeps its sign and tells of a loss.
  return new double(_factory && std::abs(_length) < _factory->GetResolution() ? 0 : _length);
}

void VEXKyExtendOper::WriteReport(VEXHDKJournalList*& journal) const {
  VEXBody *body = _body, *result = _result;
  VEXKyJournalServices().CreateGenericNamingReportFromReferenceBody(journal, body, result);
}
