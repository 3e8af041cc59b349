#pragma once

#include <optional>
#include <vector>

#include "VEXMathGridOfPoints.h"
#include "VEXNurbs.h"

/// What makes a NURBS surface, curve or curve on a surface: control points, weights and knots. Empty for other
/// geometry.
class VEXKyNurbsShape {
public:
  VEXKyNurbsShape() = default;
  explicit VEXKyNurbsShape(const VEXGeometry*);

  bool WriteInto(VEXGeometry*) const; // false when that is of another kind
  const VEXMathGridOfPoints* GetPoints() const { return _points ? &*_points : nullptr; }      // of a surface or a curve
  const VEXSurParam* GetParams() const { return _params.empty() ? nullptr : _params.data(); } // of a curve on a surface

private:
  void Read(const VEXNurbsSurface&);
  void Read(const VEXNurbsCurve&);
  void Read(const VEXPNurbs&);

  std::optional<VEXKnotVector> _knots, _knotsV;
  std::optional<VEXMathGridOfPoints> _points;
  std::vector<VEXSurParam> _params;
  std::vector<double> _weights; // as the modeler takes them: along U first
  int _rational = 0;
};
