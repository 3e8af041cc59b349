#include "VEXKyCloudPlanarSectionOper.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>

#include "VEXCldTree.h"
#include "VEXMathConstant.h"
#include "VEXPackedPoints.h"

namespace {
constexpr double spacing = 0.2; // between the points of a section, in steps
} // namespace

/// From a hundred points the way to the nearest one aside tells it: one that is seen over 60 degrees off the direction
/// to the very nearest. So points that lie close together on lines have holes as wide as the lines are apart.
double VEXKyCloudPlanarSectionOper::MeasureHole() const {
  const std::size_t number = _xyz.size() / 3, tried = std::min<std::size_t>(number, 100);
  if (number == 0)
    return 0;
  std::vector<double> ways;
  for (std::size_t k = 0; k < tried; ++k) {
    const VEXMathPoint from(VEXMathPointf(&_xyz[3 * (k * number / tried)]));
    const auto findNearest = [&](const VEXMathVector& off) {
      VEXMathVector nearest(VEXMathInfinite, 0, 0);
      double least = VEXMathInfinite;
      for (std::size_t i = 0; i < _xyz.size(); i += 3) {
        const VEXMathVector way(_xyz[i] - from.x, _xyz[i + 1] - from.y, _xyz[i + 2] - from.z);
        const double square = way.SquareNorm(), along = way * off;
        if (square > 0 && square < least && along * along <= off.SquareNorm() * square / 4) {
          least = square;
          nearest = way;
        }
      }
      return nearest;
    };
    ways.push_back(findNearest(findNearest({})).Norm());
  }
  const auto most = ways.begin() + static_cast<std::ptrdiff_t>((3 * tried - 1) / 4); // of three in four
  std::nth_element(ways.begin(), most, ways.end());
  const double hole = 1.5 * *most;
  const double size = _step / 5 * std::sqrt(static_cast<double>(number)); // the step was made from it
  return hole <= 0.55 * size ? hole : 0;
}

void VEXKyCloudPlanarSectionOper::Run() {
  _runs.clear();
  _next = 0;
  if (!_plane)
    return;
  const VEXMathPoint origin = _plane->GetOrigin();
  const VEXMathVector normal = _plane->GetNormal();
  std::vector<VEXMathPoint> above, below, section;
  for (std::size_t i = 0; i < _xyz.size(); i += 3) {
    const VEXMathPoint point(_xyz[i], _xyz[i + 1], _xyz[i + 2]);
    const double height = (point - origin) * normal;
    if (std::abs(height) <= std::max(_step / 2, _hole))
      (height >= 0 ? above : below).push_back(point);
  }
  if (above.empty() || below.empty())
    return;
  if (_hole > _step) // lines of many points
    for (std::vector<VEXMathPoint>* side : {&above, &below})
      Thin(*side);
  const Sides sides = {VEXCldTree(above), VEXCldTree(below)};
  const auto meet = [&](const std::vector<VEXMathPoint>& points, const VEXCldTree& across) {
    for (const VEXMathPoint& point : points) {
      const VEXMathPoint other = across.FindNearest(point, 1).front();
      if (other.DistanceTo(point) > std::max(_step, _hole)) // over a gap
        continue;
      const double height = (point - origin) * normal, there = (other - origin) * normal;
      section.push_back(point + (other - point) * (height / (height - there)));
    }
  };
  meet(above, sides[1]);
  meet(below, sides[0]);
  Thin(section);
  PutInOrder(section, sides);
}

/// Of points that lie close together the first stays.
void VEXKyCloudPlanarSectionOper::Thin(std::vector<VEXMathPoint>& points) const {
  const double size = spacing * _step;
  std::map<std::array<long, 3>, std::vector<VEXMathPoint>> boxes;
  std::vector<VEXMathPoint> kept;
  for (const VEXMathPoint& point : points) {
    const std::array<long, 3> box = {std::lround(point.x / size), std::lround(point.y / size),
                                     std::lround(point.z / size)};
    bool isFree = true;
    for (int k = 0; k < 27 && isFree; ++k) {
      const auto there = boxes.find({box[0] + k % 3 - 1, box[1] + k / 3 % 3 - 1, box[2] + k / 9 - 1});
      if (there != boxes.end())
        for (const VEXMathPoint& other : there->second)
          isFree = isFree && other.DistanceTo(point) >= 0.999 * size;
    }
    if (!isFree)
      continue;
    boxes[box].push_back(point);
    kept.push_back(point);
  }
  points = std::move(kept);
}

/// From the outermost on, always with the point that is nearest to either end. One over a step away is of another part,
/// unless the cloud goes on half-way to it.
void VEXKyCloudPlanarSectionOper::PutInOrder(std::vector<VEXMathPoint>& points, const Sides& sides) {
  if (points.empty())
    return;
  VEXMathVector sum;
  for (const VEXMathPoint& point : points)
    sum += point - VEXMathO;
  const VEXMathPoint middle = VEXMathO + sum / static_cast<double>(points.size());
  const auto take = [&points](std::vector<VEXMathPoint>::iterator point) {
    const VEXMathPoint taken = *point;
    *point = points.back();
    points.pop_back();
    return taken;
  };
  const auto isNearer = [&middle](const VEXMathPoint& a, const VEXMathPoint& b) {
    return a.SquareDistanceTo(middle) < b.SquareDistanceTo(middle);
  };
  const auto belongTogether = [&](const VEXMathPoint& a, const VEXMathPoint& b) {
    const double apart = a.DistanceTo(b);
    const VEXMathPoint halfWay = a + (b - a) / 2;
    return apart <= _step ||
           (apart <= 4 * _hole && std::any_of(sides.begin(), sides.end(), [&](const VEXCldTree& side) {
              return side.FindNearest(halfWay, 1).front().DistanceTo(halfWay) <= _hole;
            }));
  };
  std::deque<VEXMathPoint> run = {take(std::max_element(points.begin(), points.end(), isNearer))};
  double reach = 0;
  const auto isRound = [&] { // so that its ends meet
    return reach > 2 * std::max(_step, run.back().DistanceTo(run.front())) && belongTogether(run.back(), run.front());
  };
  const auto endRun = [&] {
    if (isRound())
      run.push_back(run.front());
    _runs.emplace_back(run.begin(), run.end());
  };
  while (!points.empty()) {
    auto next = points.begin();
    double least = VEXMathInfinite;
    bool isAtEnd = true;
    for (auto point = points.begin(); point != points.end(); ++point)
      for (const bool atEnd : {true, false})
        if (const double distance = point->SquareDistanceTo(atEnd ? run.back() : run.front()); distance < least) {
          least = distance;
          next = point;
          isAtEnd = atEnd;
        }
    const VEXMathPoint taken = take(next);
    if (least > _step * _step && std::any_of(run.begin(), run.end(), [&](const VEXMathPoint& point) {
          return point.DistanceTo(taken) <= _step / 2;
        }))
      continue; // it was passed by
    if ((run.back().SquareDistanceTo(run.front()) < least && isRound()) ||
        !belongTogether(taken, isAtEnd ? run.back() : run.front())) {
      endRun();
      run = {taken};
      reach = 0;
      continue;
    }
    reach = std::max(reach, taken.DistanceTo(run[0]));
    isAtEnd ? run.push_back(taken) : run.push_front(taken);
  }
  endRun();
}

float* VEXKyCloudPlanarSectionOper::GetResult(int& number) {
  return VEXPackPoints(_next < _runs.size() ? _runs[_next++] : std::vector<VEXMathPoint>(), number);
}
