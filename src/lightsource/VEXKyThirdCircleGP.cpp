/*
 * Places fifty points evenly on a small circle round the x axis and draws it. Picking gets the
 * circle even while it isn't shown; hiding it stops both.
 */
#include "VEXKyThirdCircleGP.h"

void VEXKyThirdCircleGP::ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport* viewport) {
  if (_isHidden || (!_isShown && !render.IsPicking()))
    return;
  constexpr int count = 50;
  constexpr double opening = VEXPI / 20;
  const double r = ComputeRadius(render, viewport), half = r * std::sin(opening);
  std::vector<VEXMathPoint> circle;
  for (int i = 0; i < count; ++i) {
    const double angle = VEX2PI * i / count;
    // At radius 30 the circle lies at x = 28.6, with a radius of 4.7.
    circle.emplace_back(r * std::cos(opening) - r / 30, half * std::sin(angle), half * std::cos(angle));
  }
  if (render.IsPicking())
    render.DrawPolyline(VEXKyFloatsOf(circle).data(), count);
  else
    DrawChain(render, _attributes, circle);
}
