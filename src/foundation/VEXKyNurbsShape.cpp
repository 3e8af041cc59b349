/*
 * Copies the defining data of a NURBS geometry into plain members, so that it can be compared
 * later or written into a geometry of the same kind. The constructor finds the kind and one of the
 * Read methods fills the members. No kind is stored: knots along V mean a surface, points without
 * them a curve, and parameters a curve on a surface. WriteInto relies on exactly this, so a new
 * Read must keep the three apart.
 */
#include "VEXKyNurbsShape.h"

// A null pointer fails all three casts, as other geometry does, and leaves the shape empty.
// WriteInto then returns false.
VEXKyNurbsShape::VEXKyNurbsShape(const VEXGeometry* geometry) {
  if (const auto* surface = dynamic_cast<const VEXNurbsSurface*>(geometry))
    Read(*surface);
  else if (const auto* curve = dynamic_cast<const VEXNurbsCurve*>(geometry))
    Read(*curve);
  else if (const auto* pcurve = dynamic_cast<const VEXPNurbs*>(geometry))
    Read(*pcurve);
}

void VEXKyNurbsShape::Read(const VEXNurbsSurface& surface) {
  _knots = *surface.GetKnotVectorU();
  _knotsV = *surface.GetKnotVectorV();
  _rational = surface.IsRational();
  _margins = surface;
  const int rows = _knots->GetNumberOfVertices(), columns = _knotsV->GetNumberOfVertices();
  _points.emplace(rows, columns);
  // V is the outer loop so that the weights come out along U first. With 3 rows and 2 columns, the
  // weight at i = 1, j = 1 lands at index 1 * 3 + 1 = 4.
  for (int j = 0; j < columns; ++j)
    for (int i = 0; i < rows; ++i) {
      // The modeler counts control points from 1, the grid from 0.
      surface.GetOneControlPoint(i + 1, j + 1, (*_points)(i, j));
      _weights.push_back(surface.GetOneWeight(i + 1, j + 1));
    }
}

void VEXKyNurbsShape::Read(const VEXNurbsCurve& curve) {
  _knots = *curve.GetKnotVector();
  _rational = curve.IsRational();
  _marginsAlong = curve;
  // A curve is held as a grid of one column, so GetPoints serves curves and surfaces alike.
  _points.emplace(_knots->GetNumberOfVertices(), 1);
  for (int i = 0; i < _points->GetNbRows(); ++i) {
    curve.GetOneControlPoint(i + 1, (*_points)(i, 0));
    _weights.push_back(curve.GetOneWeight(i + 1));
  }
}

void VEXKyNurbsShape::Read(const VEXPNurbs& pcurve) {
  _knots = *pcurve.GetKnotVector();
  _rational = pcurve.IsRational();
  _marginsAlong = pcurve;
  _params.resize(static_cast<std::size_t>(_knots->GetNumberOfVertices()));
  for (int i = 1; i <= _knots->GetNumberOfVertices(); ++i) {
    pcurve.GetOneControlPoint(i, _params[static_cast<std::size_t>(i - 1)]);
    _weights.push_back(pcurve.GetOneWeight(i));
  }
}

bool VEXKyNurbsShape::WriteInto(VEXGeometry* geometry) const {
  auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry);
  auto* curve = dynamic_cast<VEXNurbsCurve*>(geometry);
  auto* pcurve = dynamic_cast<VEXPNurbs*>(geometry);
  // Each branch tests the target and also a member that only the matching Read fills. The knots
  // and points are therefore present when they are dereferenced, and a curve's shape is refused by
  // a surface.
  if (surface && _knotsV)
    surface->Set(*_knots, *_knotsV, _rational, *_points, _weights.data());
  else if (curve && _points && !_knotsV)
    curve->Set(*_knots, _rational, VEXMathSetOfPoints(_points->GetNbRows(), _points->GetPointArray()), _weights.data());
  else if (pcurve && !_params.empty()) {
    // Flattened into pairs: (0.1, 0.2) and (0.3, 0.4) become 0.1, 0.2, 0.3, 0.4.
    std::vector<double> uv;
    for (const VEXSurParam& param : _params)
      uv.insert(uv.end(), {param.GetU(), param.GetV()});
    // The supporting surface is not part of the shape, so the target keeps its own and the
    // parameters are read on that one.
    pcurve->Set(*_knots, _rational, uv.data(), _weights.data(), pcurve->GetSurface());
  } else
    return false;
  return true;
}

void VEXKyNurbsShape::PutBackInto(VEXGeometry* geometry) const {
  if (!WriteInto(geometry))
    return;
  if (auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry))
    surface->CopyMargins(_margins);
  if (auto* curve = dynamic_cast<VEXNurbsCurve*>(geometry))
    curve->CopyMargins(_marginsAlong);
  if (auto* pcurve = dynamic_cast<VEXPNurbs*>(geometry))
    pcurve->CopyMargins(_marginsAlong);
}

// Compares exactly, without a tolerance. The point arrays are copied only when everything else
// agrees, and two empty shapes are the same.
bool VEXKyNurbsShape::IsSameAs(const VEXKyNurbsShape& other) const {
  const auto points = [](const VEXKyNurbsShape& shape) {
    const VEXMathPoint* first = shape._points ? shape._points->GetPointArray() : nullptr;
    return std::vector(first, first ? first + shape._weights.size() : nullptr); // one weight each
  };
  return _knots == other._knots && _knotsV == other._knotsV && _rational == other._rational &&
         _weights == other._weights && _params == other._params && points(*this) == points(other);
}
