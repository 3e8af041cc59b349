#pragma once

#include "VEXDynamicGP.h"

/// The outline of a square in a plane, around a point and of constant size on the screen, in millimetres.
class VEX3DFixedPlanGP : public VEXClass<VEX3DFixedPlanGP, VEXDynamicGP> {
public:
  VEX3DFixedPlanGP(const VEXMathPointf& point, const VEXMathDirectionf& first, const VEXMathDirectionf& second,
                   float size)
      : _point(point), _first(first), _second(second), _size(size) {}
  void ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport*) override {
    const float half = _size * render.GetMMFromModelRatio(_point) / 2;
    const VEXMathVectorf u = _first * half, v = _second * half;
    const VEXMathPointf corners[] = {_point + u + v, _point - u + v, _point - u - v, _point + u - v, _point + u + v};
    render.DrawPolyline(&corners[0].x, 5);
  }

private:
  VEXMathPointf _point;
  VEXMathDirectionf _first, _second;
  float _size;
};
