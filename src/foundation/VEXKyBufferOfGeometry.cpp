#include "VEXKyBufferOfGeometry.h"

VEXKyBufferOfGeometry::VEXKyBufferOfGeometry(VEXGeometry* geometry, int* integer) : _integer(integer) {
  if (auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry))
    Read(*(_surface = surface));
  else if (auto* curve = dynamic_cast<VEXNurbsCurve*>(geometry))
    Read(*(_curve = curve));
  else if (auto* pcurve = dynamic_cast<VEXPNurbs*>(geometry))
    Read(*(_pcurve = pcurve));
}

VEXKyBufferOfGeometry::VEXKyBufferOfGeometry(VEXMathAxis* axis, VEXSurParam* param) : _axis(axis), _param(param) {}

VEXKyBufferOfGeometry::~VEXKyBufferOfGeometry() = default;

void VEXKyBufferOfGeometry::Read(const VEXNurbsSurface& surface) {
  _knots = *surface.GetKnotVectorU();
  _knotsV = *surface.GetKnotVectorV();
  _rational = surface.IsRational();
  const int rows = _knots->GetNumberOfVertices(), columns = _knotsV->GetNumberOfVertices();
  _points.emplace(rows, columns);
  for (int j = 0; j < columns; ++j)
    for (int i = 0; i < rows; ++i) {
      surface.GetOneControlPoint(i + 1, j + 1, (*_points)(i, j));
      _weights.push_back(surface.GetOneWeight(i + 1, j + 1));
    }
}

void VEXKyBufferOfGeometry::Read(const VEXNurbsCurve& curve) {
  _knots = *curve.GetKnotVector();
  _rational = curve.IsRational();
  _points.emplace(_knots->GetNumberOfVertices(), 1);
  for (int i = 0; i < _points->GetNbRows(); ++i) {
    curve.GetOneControlPoint(i + 1, (*_points)(i, 0));
    _weights.push_back(curve.GetOneWeight(i + 1));
  }
}

void VEXKyBufferOfGeometry::Read(const VEXPNurbs& pcurve) {
  _knots = *pcurve.GetKnotVector();
  _rational = pcurve.IsRational();
  _params.resize(static_cast<std::size_t>(_knots->GetNumberOfVertices()));
  for (int i = 1; i <= _knots->GetNumberOfVertices(); ++i) {
    pcurve.GetOneControlPoint(i, _params[static_cast<std::size_t>(i - 1)]);
    _weights.push_back(pcurve.GetOneWeight(i));
  }
}

void VEXKyBufferOfGeometry::Apply() {
  _axis.Restore();
  _param.Restore();
  if (_surface)
    _surface->Set(*_knots, *_knotsV, _rational, *_points, _weights.data());
  if (_curve)
    _curve->Set(*_knots, _rational, VEXMathSetOfPoints(_points->GetNbRows(), _points->GetPointArray()),
                _weights.data());
  if (_pcurve) {
    std::vector<double> uv;
    for (const VEXSurParam& param : _params)
      uv.insert(uv.end(), {param.GetU(), param.GetV()});
    _pcurve->Set(*_knots, _rational, uv.data(), _weights.data(), _pcurve->GetSurface());
  }
  _integer.Restore();
}

const VEXMathGridOfPoints* VEXKyBufferOfGeometry::GetArrayOfPoints() const { return _points ? &*_points : nullptr; }

const VEXSurParam* VEXKyBufferOfGeometry::GetArrayOfParams() const {
  return _params.empty() ? nullptr : _params.data();
}
