/*
 * Picks the points of a set that lie in a polygon by asking VEXKyPolygon about one after another.
 * The constructor runs it at once, so the indices can be read straight away.
 */
#include "VEXKyCloudTrapOper.h"

#include "VEXKyPolygon.h"

VEXKyCloudTrapOper::VEXKyCloudTrapOper(VEXMathSetOfPointsND* polygon, VEXMathSetOfPointsND* points,
                                       VEXMathPoint2D& outside)
    : _polygon(polygon), _points(points), _outside(outside) {
  Run2();
}

void VEXKyCloudTrapOper::Run2() {
  if (!_polygon || !_points)
    return;
  const auto getPoint = [](const VEXMathSetOfPointsND& set, int i) {
    // Coordinates lie point after point: with dimension 3, point 2 starts at 6.
    return VEXMathPoint2D(set.GetCoord() + static_cast<std::ptrdiff_t>(i) * set.GetDimension());
  };
  std::vector<VEXMathPoint2D> corners;
  for (int i = 0; i < _polygon->GetNumberOfPoints(); ++i)
    corners.push_back(getPoint(*_polygon, i));
  const VEXKyPolygon polygon(std::move(corners), _outside);
  _inner.clear();
  for (int i = 0; i < _points->GetNumberOfPoints(); ++i)
    if (polygon.Holds(getPoint(*_points, i)))
      _inner.push_back(i);
}
