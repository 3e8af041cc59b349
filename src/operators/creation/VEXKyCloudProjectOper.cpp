/*
 * Turns a cloud into plane coordinates, the dot products of each offset from the origin with two
 * directions, and keeps the largest of both.
 */
#include "VEXKyCloudProjectOper.h"

VEXKyCloudProjectOper::VEXKyCloudProjectOper(VEXMathSetOfPointsND* points, const VEXMathPoint& origin,
                                             const VEXMathDirection& first, const VEXMathDirection& second)
    : _points(points), _origin(origin), _first(first), _second(second) {
  Run();
}

void VEXKyCloudProjectOper::Run() {
  const int number = _points ? _points->GetNumberOfPoints() : 0;
  if (number == 0)
    return;
  _result.emplace(2, number);
  const double* point = _points->GetCoord();
  for (int i = 0; i < number; ++i, point += _points->GetDimension()) {
    const VEXMathVector way = VEXMathPoint(point) - _origin;
    const double seen[] = {way * _first, way * _second};
    _result->AddPoint(seen);
    // Starting from the first point rather than from 0 keeps the maxima right when the coordinates
    // are all negative.
    for (int k = 0; k < 2; ++k)
      _maxima[k] = i == 0 ? seen[k] : std::max(_maxima[k], seen[k]);
  }
}
