#pragma once

#include <IntCurvesFace_ShapeIntersector.hxx>

#include <cmath>

#include "VEXMathPoint.h"

/// The line of sight of a hand that moves over the wavy surface.
inline const VEXMathDirection down(0.2, 0.1, -1);
inline VEXMathPoint EyeOverWaves(int i) {
  return VEXMathPoint(495 + 400 * std::sin(i * 0.021), 495 + 400 * std::cos(i * 0.034), 300);
}

/// The kernel's own search along that line, which has its shape prepared.
class KernelHits {
public:
  explicit KernelHits(const TopoDS_Shape& shape) { _search.Load(shape, 1e-7); }
  double FindNearest(const VEXMathPoint& eye) {
    _search.PerformNearest(gp_Lin(gp_Pnt(eye.x, eye.y, eye.z), gp_Dir(down.x, down.y, down.z)), 0, 1e4);
    return _search.NbPnt() > 0 ? _search.WParameter(1) : -1;
  }
  TopoDS_Face GetFace() const { return _search.Face(1); }

private:
  IntCurvesFace_ShapeIntersector _search;
};
