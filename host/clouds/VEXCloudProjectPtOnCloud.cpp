/*
 * Finds where a line meets scattered points. Run takes the few points nearest to the line from
 * FindNear and lays a plane through them as a Sheet. While they do not make one clear sheet, it
 * either narrows the line with PartSheets or asks for more points, and then tries again. GetResult
 * gives what the last Run left.
 */
#include "VEXCloudProjectPtOnCloud.h"

#include <limits>

#include "VEXScatter.h"

namespace {

/// A point of the cloud beside a line.
struct Near {
  double aside; // its square distance
  double ahead;
  VEXMathPoint point;
  bool operator<(const Near& other) const { return aside < other.aside; }
};

/// A part of a line.
struct Line {
  VEXMathPoint from;
  VEXMathVector way; // a unit vector
  double reach;
  double low = -std::numeric_limits<double>::infinity(), high = -low;
};

/// The points nearest to the line. A heap, the farthest first.
std::vector<Near> FindNear(std::span<const float> xyz, const Line& line, std::size_t number) {
  std::vector<Near> nearest;
  double most = line.reach * line.reach;
  for (std::size_t i = 0; i + 2 < xyz.size(); i += 3) {
    const VEXMathPoint point(xyz[i], xyz[i + 1], xyz[i + 2]);
    const VEXMathVector offset = point - line.from;
    // Splits the offset into its part along the line and the square of the rest, which needs a
    // unit way: offset 3, 4, 0 along x gives ahead 3 and aside 16.
    const double ahead = offset * line.way, aside = (offset - line.way * ahead).SquareNorm();
    if (aside > most || ahead < line.low || ahead > line.high)
      continue;
    if (nearest.size() == number) {
      std::pop_heap(nearest.begin(), nearest.end());
      nearest.pop_back();
    }
    nearest.push_back({aside, ahead, point});
    std::push_heap(nearest.begin(), nearest.end());
    // Once the heap is full, only points at least as close as its farthest can still enter.
    if (nearest.size() == number)
      most = nearest.front().aside;
  }
  return nearest;
}

/// Leaves one of two sheets on the line: the first one ahead, else the nearest one behind. False when the points follow
/// each other closely.
bool PartSheets(const std::vector<Near>& points, Line& line) {
  std::vector<double> ahead;
  for (const Near& near : points)
    ahead.push_back(near.ahead);
  std::sort(ahead.begin(), ahead.end());
  const double around = std::sqrt(std::max_element(points.begin(), points.end())->aside);
  // A gap counts when it is wider than a quarter of the whole depth and half the radius: at 0, 1,
  // 2, 10 with a small radius, the gap of 8 exceeds 2.5 and high becomes 6. With the near side of
  // the gap behind the start, low moves up instead.
  const double wide = std::max((ahead.back() - ahead.front()) / 4, around / 2);
  for (std::size_t i = 1; i < ahead.size(); ++i)
    if (ahead[i] - ahead[i - 1] > wide) {
      (ahead[i - 1] < 0 ? line.low : line.high) = (ahead[i] + ahead[i - 1]) / 2;
      return true;
    }
  return false;
}

struct Sheet {
  explicit Sheet(const std::vector<Near>& near) {
    std::vector<VEXMathPoint> points;
    for (const Near& one : near)
      points.push_back(one.point);
    VEXMathVector directions[3];
    double spreads[3];
    VEXScatterOf(points, middle).EigenVectors(directions, spreads);
    normal = directions[0];
    // The spreads are read as rising, so the first direction is the normal. In a row the two
    // smaller ones nearly vanish and the normal means nothing.
    isFlat = spreads[0] <= 0.05 * spreads[1];
    isRow = spreads[1] <= 0.02 * spreads[2] || points.size() < 3;
  }
  VEXMathPoint middle;
  VEXMathVector normal;
  bool isFlat, isRow;
};

} // namespace

void VEXCloudProjectPtOnCloud::Run() {
  _met.reset();
  if (_direction.SquareNorm() == 0)
    return;
  constexpr std::size_t few = 12;
  Line line{_from, _direction / _direction.Norm(), _reach};
  for (std::size_t number = few;;) {
    const std::vector<Near> near = FindNear(_xyz, line, number);
    if (near.empty())
      return;
    const Sheet sheet(near);
    const double slope = line.way * sheet.normal;
    // A line within about 6 degrees of the plane does not count as piercing it, as the division by
    // the slope would throw the result far off.
    const bool isMet = !sheet.isRow && std::abs(slope) > 0.1;
    if ((!isMet || !sheet.isFlat) && PartSheets(near, line)) {
      number = few;
    } else if (sheet.isRow && near.size() == number) {
      // The number goes 12, 48, 192 and so on, and stops growing once fewer points than asked for
      // are in reach.
      number *= 4; // until the next scan line is among them
    } else {
      // The height of the plane over the start, divided by the slope, is the way to go: height 5
      // and slope 0.5 give 10. Without a usable plane the point closest to the line stands in.
      _met = isMet ? _from + line.way * ((sheet.middle - _from) * sheet.normal / slope)
                   : std::min_element(near.begin(), near.end())->point;
      return;
    }
  }
}

int VEXCloudProjectPtOnCloud::GetResult(float* xyz) const {
  if (_met)
    VEXMathPointf(*_met).GetCoord(xyz);
  return _met ? 1 : 0;
}
