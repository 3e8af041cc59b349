#include "VEXKyPolygon.h"

namespace {

VEXMathBox2D BoxOf(const std::vector<VEXMathPoint2D>& corners) {
  if (corners.empty())
    return {{1, 1}, {0, 0}}; // holds nothing
  VEXMathPoint2D low = corners[0], high = low;
  for (const VEXMathPoint2D& corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  return {low, high};
}

} // namespace

VEXKyPolygon::VEXKyPolygon(std::vector<VEXMathPoint2D> corners, const VEXMathPoint2D& outside)
    : _corners(std::move(corners)), _outside(outside), _around(BoxOf(_corners)) {}

/// Whether the way to the outside crosses the polygon an odd number of times. A corner on the way counts as left of it,
/// so that the way crosses there once or not at all.
bool VEXKyPolygon::IsParted(const VEXMathPoint2D& point) const {
  const VEXMathVector2D way = _outside - point;
  bool isParted = false;
  double last = way ^ (_corners[0] - point);
  for (std::size_t i = 1; i < _corners.size(); ++i) {
    const double next = way ^ (_corners[i] - point);
    if ((last >= 0) != (next >= 0)) {
      const double across = next - last, met = (_corners[i - 1] - point) ^ (_corners[i] - _corners[i - 1]);
      isParted ^= across > 0 ? met >= 0 && met <= across : met <= 0 && met >= across;
    }
    last = next;
  }
  return isParted;
}
