/*
 * Draws an arc as a chain of short chords, and for picking also fills a full circle.
 */
#include "VEX2DArcCircleGP.h"

#include <cmath>

#include "VEXPickingRender.h"

void VEX2DArcCircleGP::ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport*) {
  const double angle = _to - _from;
  // 64 chords make a full turn, so a quarter gets 16 chords and 17 points; a tiny arc still gets
  // 2.
  const int steps = std::max(2, static_cast<int>(std::ceil(std::abs(angle) / VEX2PI * 64)));
  std::vector<float> points;
  for (int i = 0; i <= steps; ++i) {
    const double at = _from + angle * i / steps;
    points.insert(points.end(), {static_cast<float>(_centre.x + _radius * std::cos(at)),
                                 static_cast<float>(_centre.y + _radius * std::sin(at)), 0});
  }
  render.DrawPolyline(points.data(), steps + 1);
  // The tolerance lets a turn with rounding errors count as full.
  if (std::abs(angle) < VEX2PI * (1 - 1e-6) || !render.IsAKindOf(VEXPickingRender::ClassName()))
    return;
  std::vector<int> corners;
  for (int i = 2; i <= steps; ++i)
    corners.insert(corners.end(), {0, i - 1, i});
  render.DrawTriangles(points.data(), steps + 1, corners);
}
