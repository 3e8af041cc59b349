/*
 * Turns directions and offsets of the model into what is seen on the screen, and draws circles
 * there. The constructor that is given a render only measures the millimetre at the point and
 * leaves the rest to the other.
 */
#include "VEXKyScreenFrame.h"

#include <array>

#include "VEXKyStrechCorrection.h"
#include "VEXRender.h"

VEXKyScreenFrame::VEXKyScreenFrame(const VEXRender& render, const VEX3DViewpoint& view, const VEXMathPointf& at)
    : VEXKyScreenFrame(view, at, render.GetMMFromModelRatio(at)) {}

VEXKyScreenFrame::VEXKyScreenFrame(const VEX3DViewpoint& view, const VEXMathPointf& at, float millimetre)
    : at(at), sight(view.GetSightDirection()), up(view.GetUpDirection()), right(view.GetRightDirection()),
      stretch(view.GetStretchRatio()), millimetre(millimetre) {}

VEXMathVectorf VEXKyScreenFrame::LayDown(VEXMathVectorf offset) const {
  StrechCorrection(&offset.x, stretch, up, right, 0);
  return offset;
}

// A direction along the sight leaves only rounding noise on the screen; below 1e-6 it counts as
// null, rather than being blown up to a unit vector.
VEXMathVector2D VEXKyScreenFrame::GetWay(const VEXMathDirection& direction) const {
  constexpr double exact = 1e-6; // as directions of a turned view are
  const VEXMathVector2D way(direction * right, direction * up);
  const double length = way.Norm();
  return length < exact ? VEXMathVector2D() : way / length;
}

VEXMathVector2Df VEXKyScreenFrame::GetSeenStretched(const VEXMathVectorf& unit) const {
  if (stretch == 1)
    return GetSeen(unit);
  // With a stretch of 2, (0.8, 0.6) in the screen plane becomes (0.4, 0.6) and, divided by its
  // length 0.721, about (0.55, 0.83).
  const float toTheRight = unit * right / stretch, upwards = unit * up, inwards = unit * sight;
  return VEXMathVector2Df(toTheRight, upwards) / VEXMathVectorf(toTheRight, upwards, inwards).Norm();
}

void VEXKyScreenFrame::DrawCircle(VEXRender& render, float radius, const VEXMathVector2Df& aside) const {
  std::array<VEXMathPointf, 16> points; // the last one closes it
  // Sixteen points make 15 steps of 24 degrees.
  for (std::size_t i = 0; i < points.size(); ++i) {
    const double angle = VEX2PI / (points.size() - 1) * i;
    points[i] = GetPoint(aside + VEXMathVector2Df(VEXMathVector2D(std::cos(angle), std::sin(angle)) * radius));
  }
  render.DrawPolyline(&points[0].x, points.size());
}
