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
  std::vector<double> seen;
  seen.reserve(2 * static_cast<std::size_t>(number));
  const double* point = _points->GetCoord();
  for (int i = 0; i < number; ++i, point += _points->GetDimension()) {
    const VEXMathVector way = VEXMathPoint(point) - _origin;
    const double u = way * _first, v = way * _second;
    seen.push_back(u);
    seen.push_back(v);
    _maxima[0] = i == 0 ? u : std::max(_maxima[0], u);
    _maxima[1] = i == 0 ? v : std::max(_maxima[1], v);
  }
  _result.emplace(2);
  _result->ReplacePoints(number, seen.data());
}
