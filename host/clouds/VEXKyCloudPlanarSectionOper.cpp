/*
 * Cuts a cloud of bare points by a plane where no facets tell which points are neighbours. Run
 * sorts the points near the plane by side, thins them, and learns from their spacing how far a
 * partner may be. It then joins points to their nearest partner across the plane, and the
 * crossings are thinned again and chained into runs by PutInOrder. SetPlane has to come before
 * Run; GetResult then hands out the runs, and the next Run drops them.
 */
#include "VEXKyCloudPlanarSectionOper.h"

#include <algorithm>
#include <deque>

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
    // A point in the plane counts as above, so heights below are strictly negative and the
    // division further down never meets two equal heights.
    if (std::abs(height) <= 2 * _step)
      (height >= 0 ? above : below).push_back(point);
  }
  if (above.empty() || below.empty())
    return;
  Thin(above);
  Thin(below);
  const Sides sides = {VEXCldTree(above), VEXCldTree(below)};
  std::vector<double> ways; // to the 20th nearest, which is beyond the holes between scattered points and between lines
  const auto measure = [&ways](const std::vector<VEXMathPoint>& points, const VEXCldTree& side) {
    // At most 100 points, spread evenly over the list, are measured: of 250, these are numbers 0,
    // 2, 5, 7 up to 247.
    const std::size_t tried = std::min<std::size_t>(points.size(), 100);
    for (std::size_t k = 0; k < tried; ++k) {
      const VEXMathPoint& point = points[k * points.size() / tried];
      // The tree holds the point itself, so there is a last one even when fewer than 20 exist.
      ways.push_back(side.FindNearest(point, 20).back().DistanceTo(point));
    }
  };
  measure(above, sides[0]);
  measure(below, sides[1]);
  // The upper quartile: of 8 ways the index is 23 / 4 = 5, the sixth shortest.
  const auto most = ways.begin() + static_cast<std::ptrdiff_t>((3 * ways.size() - 1) / 4); // strays have longer ones
  std::nth_element(ways.begin(), most, ways.end());
  const double reach = *most;
  const auto meet = [&](const std::vector<VEXMathPoint>& points, const VEXCldTree& across) {
    for (const VEXMathPoint& point : points) {
      const double height = (point - origin) * normal;
      // A partner lies on the other side of the plane and so is farther away than this height; the
      // search would find none.
      if (std::abs(height) > reach)
        continue;
      for (const VEXMathPoint& other : across.FindNearest(point, 1, reach)) { // none over a gap
        const double there = (other - origin) * normal;
        // Heights 1 and -3 put the crossing 1 / (1 + 3), a quarter of the way to the other point.
        section.push_back(point + (other - point) * (height / (height - there)));
      }
    }
  };
  // Both directions are tried, as the nearest partner need not be mutual. Pairs that are give the
  // same crossing twice, which the thinning removes.
  meet(above, sides[1]);
  meet(below, sides[0]);
  Thin(section);
  PutInOrder(section, sides);
}

/// Of points that lie close together the first stays.
void VEXKyCloudPlanarSectionOper::Thin(std::vector<VEXMathPoint>& points) const {
  // Slightly under the spacing, so that rounding does not drop points that lie just one spacing
  // apart.
  const double size = spacing * _step, least = 0.999 * size;
  std::vector<std::vector<VEXMathPoint>> boxes(points.size()); // twice as wide; far ones may share one
  const auto find = [&boxes](std::size_t x, std::size_t y, std::size_t z) -> std::vector<VEXMathPoint>& {
    return boxes[(x * 73856093 ^ y * 19349663 ^ z * 83492791) % boxes.size()];
  };
  const auto number = [size](double x) { return static_cast<std::size_t>(std::lround(x / (2 * size))); };
  std::vector<VEXMathPoint> kept;
  for (const VEXMathPoint& point : points) {
    // The reach to both sides is just under one box, so two boxes along each axis cover it, from
    // the lowest on. With step 1 a box is 0.4 wide and the reach 0.1998: x = 0.5 looks from 0.3002
    // to 0.6998, in boxes 1 and 2. The bits of k choose among the eight.
    const std::size_t x = number(point.x - least), y = number(point.y - least), z = number(point.z - least);
    bool isFree = true;
    for (std::size_t k = 0; k < 8 && isFree; ++k) // what is too near lies in one of these
      for (const VEXMathPoint& other : find(x + k % 2, y + k / 2 % 2, z + k / 4))
        isFree = isFree && other.DistanceTo(point) >= least;
    if (!isFree)
      continue;
    find(number(point.x), number(point.y), number(point.z)).push_back(point);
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
  // Fills the hole with the last point, which is quick but changes the order and invalidates
  // iterators to the end of the list.
  const auto take = [&points](std::vector<VEXMathPoint>::iterator point) {
    const VEXMathPoint taken = *point;
    *point = points.back();
    points.pop_back();
    return taken;
  };
  const auto isNearer = [&middle](const VEXMathPoint& a, const VEXMathPoint& b) {
    return a.SquareDistanceTo(middle) < b.SquareDistanceTo(middle);
  };
  const auto findRise = [&sides](const VEXMathPoint& from) { // the way up along the cloud
    VEXMathVector rise;
    // Steps to points above add and steps to points below subtract, so the sum leans uphill.
    for (const VEXMathPoint& point : sides[0].FindNearest(from, 10))
      rise += point - from;
    for (const VEXMathPoint& point : sides[1].FindNearest(from, 10))
      rise -= point - from;
    return rise;
  };
  const auto belongTogether = [&](const VEXMathPoint& a, const VEXMathPoint& b) {
    const double apart = a.DistanceTo(b);
    if (apart <= _step)
      return true;
    if (apart > 4 * _step)
      return false;
    const VEXMathVector rise = findRise(a), riseThere = findRise(b);
    // True when the two ways up differ by more than 120 degrees.
    if (rise * riseThere < -0.5 * rise.Norm() * riseThere.Norm()) // on either side of a crest
      return false;
    const VEXMathPoint halfWay = a + (b - a) / 2;
    return std::any_of(sides.begin(), sides.end(), [&halfWay](const VEXCldTree& side) {
      const std::vector<VEXMathPoint> nearest = side.FindNearest(halfWay, 40);
      // Where the cloud goes on, the nearest is far closer than the 40th: 1 against 4 passes, as 1
      // is under 1.33. In a gap they are alike, and 3 against 4 fails.
      return nearest.front().DistanceTo(halfWay) <= nearest.back().DistanceTo(halfWay) / 3;
    });
  };
  VEXMathPoint first = take(std::max_element(points.begin(), points.end(), isNearer));
  std::deque<VEXMathPoint> run = {first};
  double reach = 0; // from the first
  const auto isRound = [&] {
    const double apart = run.back().DistanceTo(run.front());
    // The run must have got over twice as far from its first point as its ends are apart, and over
    // two steps. A short run, whose ends are close anyway, is thus not closed.
    return reach > 2 * std::max(_step, apart) && belongTogether(run.back(), run.front());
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
    // A round run ends when its own ends are closer to each other than to the point found, lest it
    // run on into a neighbouring part.
    if ((run.back().SquareDistanceTo(run.front()) < least && isRound()) ||
        !belongTogether(taken, isAtEnd ? run.back() : run.front())) {
      endRun();
      // The point is already out of the list, so it has to begin the next run or it would be lost.
      first = taken;
      run = {first};
      reach = 0;
      continue;
    }
    reach = std::max(reach, taken.DistanceTo(first));
    isAtEnd ? run.push_back(taken) : run.push_front(taken);
  }
  endRun();
}

float* VEXKyCloudPlanarSectionOper::GetResult(int& number) {
  return VEXPackPoints(_next < _runs.size() ? _runs[_next++] : std::vector<VEXMathPoint>(), number);
}
