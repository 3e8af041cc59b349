#include "VEXKyCloudTrapOper.h"

#include "VEXMathBox.h"

namespace {

std::vector<VEXMathPoint2D> CornersOf(const VEXMathSetOfPointsND& polygon) {
  std::vector<VEXMathPoint2D> corners;
  const double* corner = polygon.GetCoord();
  for (int i = 0; i < polygon.GetNumberOfPoints(); ++i, corner += polygon.GetDimension())
    corners.emplace_back(corner);
  return corners;
}

/// Whether the way to the outside crosses the polygon an odd number of times. A corner on the way counts as left of it,
/// so that the way crosses there once or not at all.
bool IsInside(const VEXMathPoint2D& point, const VEXMathPoint2D& outside, const std::vector<VEXMathPoint2D>& corners) {
  const VEXMathVector2D way = outside - point;
  bool inside = false;
  double last = way ^ (corners[0] - point);
  for (std::size_t i = 1; i < corners.size(); ++i) {
    const double next = way ^ (corners[i] - point);
    if ((last >= 0) != (next >= 0)) {
      const VEXMathVector2D edge = corners[i] - corners[i - 1];
      const double across = next - last; // way ^ edge
      const double met = (corners[i - 1] - point) ^ edge;
      inside ^= across > 0 ? met >= 0 && met <= across : met <= 0 && met >= across;
    }
    last = next;
  }
  return inside;
}

} // namespace

VEXKyCloudTrapOper::VEXKyCloudTrapOper(VEXMathSetOfPointsND* polygon, VEXMathSetOfPointsND* points,
                                       VEXMathPoint2D& outside)
    : _polygon(polygon), _points(points), _outside(outside) {
  Run2();
}

void VEXKyCloudTrapOper::Run2() {
  if (!_polygon || !_points)
    return;
  _inner.clear();
  const std::vector<VEXMathPoint2D> corners = CornersOf(*_polygon);
  if (corners.empty())
    return;
  VEXMathPoint2D low = corners[0], high = low;
  for (const VEXMathPoint2D& corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  const VEXMathBox2D around(low, high);
  const double* coordinates = _points->GetCoord();
  for (int i = 0; i < _points->GetNumberOfPoints(); ++i, coordinates += _points->GetDimension())
    if (const VEXMathPoint2D point(coordinates); around.IsContaining(point) && IsInside(point, _outside, corners))
      _inner.push_back(i);
}
