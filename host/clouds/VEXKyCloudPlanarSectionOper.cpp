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
    if (std::abs(height) <= _step / 2)
      (height >= 0 ? above : below).push_back(point);
  }
  const auto meet = [&](const std::vector<VEXMathPoint>& points, const VEXCldTree& across) {
    for (const VEXMathPoint& point : points) {
      const VEXMathPoint other = across.FindNearest(point, 1).front();
      if (other.DistanceTo(point) > _step) // over a gap
        continue;
      const double height = (point - origin) * normal, there = (other - origin) * normal;
      section.push_back(point + (other - point) * (height / (height - there)));
    }
  };
  if (!above.empty() && !below.empty()) {
    meet(above, VEXCldTree(below));
    meet(below, VEXCldTree(above));
  }
  Thin(section);
  PutInOrder(section);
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

/// From the outermost on, always with the point that is nearest to either end. One over a step away is of another part.
void VEXKyCloudPlanarSectionOper::PutInOrder(std::vector<VEXMathPoint>& points) {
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
  std::deque<VEXMathPoint> run = {take(std::max_element(points.begin(), points.end(), isNearer))};
  double reach = 0;
  const auto endRun = [&] {
    if (run.back().DistanceTo(run.front()) <= _step && reach > 2 * _step) // all round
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
    if (least > _step * _step) {
      endRun();
      run = {take(next)};
      reach = 0;
      continue;
    }
    reach = std::max(reach, next->DistanceTo(run[0]));
    const VEXMathPoint taken = take(next);
    isAtEnd ? run.push_back(taken) : run.push_front(taken);
  }
  endRun();
}

float* VEXKyCloudPlanarSectionOper::GetResult(int& number) {
  return VEXPackPoints(_next < _runs.size() ? _runs[_next++] : std::vector<VEXMathPoint>(), number);
}
