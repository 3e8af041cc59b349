/*
 * Finds the nearest points of a cloud with a tree that lies in one array. Halve puts the median of
 * each range in its middle and notes the axis it was chosen on; Search computes the same middles
 * again, so both must halve alike and the points must not move afterwards. Found gathers the best
 * points so far, and its farthest one tells Search which parts it can skip.
 */
#include "VEXCldTree.h"

#include <algorithm>

#include "VEXCloudPoints.h"

namespace {
constexpr double VEXMathPoint::*coordinates[] = {&VEXMathPoint::x, &VEXMathPoint::y, &VEXMathPoint::z};
}

struct VEXCldTree::Found {
  VEXMathPoint from;
  std::size_t number;
  double within;
  std::vector<std::pair<double, const VEXMathPoint*>> nearest; // a heap, the farthest first

  bool IsWanted(double squareDistance) const {
    if (std::sqrt(squareDistance) > within) // the square of a distance would be rounded
      return false;
    return nearest.size() < number || squareDistance < nearest.front().first;
  }
  void Take(const VEXMathPoint& point) {
    const double distance = point.SquareDistanceTo(from);
    if (!IsWanted(distance))
      return;
    if (nearest.size() == number) {
      std::pop_heap(nearest.begin(), nearest.end());
      nearest.pop_back();
    }
    nearest.emplace_back(distance, &point);
    std::push_heap(nearest.begin(), nearest.end());
  }
};

// The axes take their number from the member, which is declared first and so already filled; a
// part of one point keeps axis 0.
VEXCldTree::VEXCldTree(std::vector<VEXMathPoint> points) : _points(std::move(points)), _axes(_points.size()) {
  Halve(0, _points.size());
}

const VEXCldTree& VEXCldTree::Of(const VEXGeometry* cloud) {
  return cloud->Derive<VEXCldTree>([cloud] {
    std::vector<VEXMathPoint> points;
    VEXVisitPoints(cloud, [&points](const VEXMathPoint& point) { points.push_back(point); });
    return std::make_shared<const VEXCldTree>(std::move(points));
  });
}

void VEXCldTree::Halve(std::size_t from, std::size_t to) {
  if (to - from < 2)
    return;
  const auto begin = _points.begin() + static_cast<std::ptrdiff_t>(from),
             end = _points.begin() + static_cast<std::ptrdiff_t>(to);
  VEXMathBox box;
  for (auto point = begin; point != end; ++point)
    box.Add(*point);
  const VEXMathVector size = box.GetHigh() - box.GetLow();
  // Equal widths go to the earlier axis: sizes 2, 2, 1 give x, sizes 1, 3, 2 give y.
  const unsigned char axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
  const std::size_t middle = (from + to) / 2;
  std::nth_element(
      begin, _points.begin() + static_cast<std::ptrdiff_t>(middle), end,
      [along = coordinates[axis]](const VEXMathPoint& a, const VEXMathPoint& b) { return a.*along < b.*along; });
  _axes[middle] = axis;
  Halve(from, middle);
  Halve(middle + 1, to);
}

void VEXCldTree::Search(std::size_t from, std::size_t to, Found& found) const {
  if (from >= to)
    return;
  const std::size_t middle = (from + to) / 2;
  const auto along = coordinates[_axes[middle]];
  const double beyond = found.from.*along - _points[middle].*along;
  found.Take(_points[middle]);
  // The side that holds the point goes first, as it is likely to fill the heap with close points
  // and spare the other side.
  beyond < 0 ? Search(from, middle, found) : Search(middle + 1, to, found);
  // Nothing across is closer than the parting plane: 3 beyond it, with a full heap whose farthest
  // has the square distance 4, 9 is not wanted and that side is left out.
  if (found.IsWanted(beyond * beyond))
    beyond < 0 ? Search(middle + 1, to, found) : Search(from, middle, found);
}

std::vector<VEXMathPoint> VEXCldTree::FindNearest(const VEXMathPoint& point, std::size_t number, double within) const {
  Found found{point, number, within, {}};
  // A search for no points must not start, since IsWanted would read the front of an empty heap.
  if (number > 0)
    Search(0, _points.size(), found);
  std::sort_heap(found.nearest.begin(), found.nearest.end());
  std::vector<VEXMathPoint> points;
  for (const auto& [distance, one] : found.nearest)
    points.push_back(*one);
  return points;
}
