/*
 * Draws an arc sized in millimetres of the screen. Its points are found in the plane of two axes,
 * scaled by the frame and laid down on the screen about the centre.
 */
#include "VEXKy3DArcCircleGP.h"

#include "VEXKyArcPoints.h"

// The second axis needs the first, which is declared before it. A start beyond the end gains a
// full turn: from 5 to 1 the angle is 1 - 5 + 6.28 = 2.28.
VEXKy3DArcCircleGP::VEXKy3DArcCircleGP(const VEXMathPointf& centre, const VEXMathVectorf& normal, float radius,
                                       const VEXMathVectorf& reference, float startAngle, float endAngle)
    : _centre(centre), _x(reference), _y(VEXMathDirectionf(normal) ^ _x), _radius(radius), _start(startAngle),
      _angle(endAngle - startAngle + (startAngle > endAngle ? VEX2PI : 0)) {}

VEXMathPointf VEXKy3DArcCircleGP::GetPoint(const VEXKyScreenFrame& frame, double angle, double distance) const {
  const VEXMathVector2Df at(VEXMathVector2D(std::cos(angle), std::sin(angle)) * (distance * frame.millimetre));
  return _centre + frame.LayDown(_x * at.x + _y * at.y);
}

void VEXKy3DArcCircleGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const float radius = _radius * frame.millimetre, pixel = render.MeasureSphere({_centre, _radius});
  std::vector<VEXMathPointf> arc;
  for (const VEXMathVector2Df& point : VEXKyGetArcPoints(radius, _start, _angle, pixel, 1.5))
    arc.push_back(_centre + frame.LayDown(_x * point.x + _y * point.y));
  // An empty arc has no first point to pass on.
  if (!arc.empty())
    render.DrawPolyline(&arc[0].x, static_cast<int>(arc.size()));
}
