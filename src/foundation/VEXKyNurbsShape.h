#pragma once

#include <optional>
#include <vector>

#include "VEXMathGridOfPoints.h"
#include "VEXNurbs.h"

/// What makes a NURBS surface, curve or curve on a surface: control points, weights and knots, and what of it lies
/// beyond the cell that stands on it. Empty for other geometry.
class VEXKyNurbsShape {
public:
  VEXKyNurbsShape() = default;
  explicit VEXKyNurbsShape(const VEXGeometry*);

  bool WriteInto(VEXGeometry*) const;          // as a new shape; false when that is of another kind
  void PutBackInto(VEXGeometry*) const;        // with the margins that it had
  bool IsSameAs(const VEXKyNurbsShape&) const; // but for the margins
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
  VEXHiddenMargins<VEXSurLimits, 4> _margins;      // of a surface
  VEXHiddenMargins<VEXCrvLimits, 2> _marginsAlong; // of a curve
};
