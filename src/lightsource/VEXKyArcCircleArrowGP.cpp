/*
 * Draws an arc of 15 degrees around the direction of the light, with an arrow head at each end
 * and, when highlighted, the rest of the circle. The sizes all derive from the radius computed for
 * the viewport.
 */
#include "VEXKyArcCircleArrowGP.h"

#include "VEXMathTransformation.h"
#include "VEXPalette.h"

namespace {
constexpr double halfArc = 7.5; // degrees
}

void VEXKyArcCircleArrowGP::SetHighlight(unsigned char on) {
  _isHighlighted = on;
  _arc.SetColor(on == 1 ? VEXPalette::Highlight : VEXPalette::Green);
}

/// Each point one step of degrees further, counted from the direction of the light.
std::vector<VEXMathPoint> VEXKyArcCircleArrowGP::MakeArc(double radius, double from, double step, int count) const {
  // Turns the X axis about the plane's normal by Rodrigues' formula, which needs a normal of
  // length 1.
  const VEXMathVector start(radius, 0, 0), normal = _plane.GetNormal(), aside = normal ^ start;
  std::vector<VEXMathPoint> arc;
  for (int i = 0; i < count; ++i) {
    const double angle = (from + i * step) * VEXDegreeToRadian;
    arc.push_back(VEXMathPoint() + start * std::cos(angle) + aside * std::sin(angle) +
                  normal * ((normal * start) * (1 - std::cos(angle))));
  }
  return arc;
}

void VEXKyArcCircleArrowGP::ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport* viewport) {
  if (_isHidden)
    return;
  constexpr int pointsOfArc = 50, pointsOfRest = 150;
  const double r = ComputeRadius(render, viewport), d = r / 30;
  DrawChain(render, _arc, MakeArc(r, -halfArc, 2 * halfArc / pointsOfArc, pointsOfArc));
  const VEXMathVector u = _plane.GetFirstDirection(), v = _plane.GetSecondDirection();
  // Each head is built at angle 0, 2d long and d wide, then turned to its end of the arc. The sign
  // of back makes both tips point outwards.
  for (const int end : {-1, 1}) {
    const VEXMathTransformation turn(VEXMathLine(VEXMathPoint(), _plane.GetNormal()), end * halfArc);
    const VEXMathVector back = v * (-end * 2 * d);
    DrawChain(render, _arc,
              {turn * (VEXMathPoint() + u * (r + d / 2) + back), turn * (VEXMathPoint() + u * r),
               turn * (VEXMathPoint() + u * (r - d / 2) + back)});
  }
  // Left out while picking, so a click there doesn't hit this arc.
  if (_isHighlighted && !render.IsPicking())
    DrawChain(render, _rest, MakeArc(r, halfArc, (360 - 2 * halfArc) / pointsOfRest, pointsOfRest));
}
