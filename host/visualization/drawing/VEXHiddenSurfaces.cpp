/*
 * Turns screen triangles into a list to paint from back to front, without those that are hidden.
 * Fill rasters the opaque ones into _spots, where the nearest owns each spot; Compare tests the
 * triangles against these owners and yields pairs that tell which comes first. CutCrossing splits
 * triangles that lie partly before and partly behind one another, after which Fill and Compare
 * must run anew, since the indices have changed. Sort finally orders by the pairs, and IsCovered
 * asks the same raster whether a point is hidden.
 */
#include "VEXHiddenSurfaces.h"

#include <algorithm>
#include <limits>
#include <queue>
#include <utility>

namespace {

constexpr double nothing = 0.25; // pixels of depth that don't count
constexpr double smallest = 3;   // pixels: nothing smaller is cut up
// Each round halves the triangles that cross, so seven bring 384 pixels down to 3.
constexpr int rounds = 7;        // of cutting: from some hundred pixels down to the smallest

double DepthOf(const VEXScreenTriangle& triangle) {
  return triangle.corners[0].z + triangle.corners[1].z + triangle.corners[2].z;
}

double SizeOf(const VEXScreenTriangle& triangle) {
  const auto [left, right] = std::minmax({triangle.corners[0].x, triangle.corners[1].x, triangle.corners[2].x});
  const auto [top, bottom] = std::minmax({triangle.corners[0].y, triangle.corners[1].y, triangle.corners[2].y});
  return std::max(right - left, bottom - top);
}

/// Four triangles of half the size.
void Cut(const VEXScreenTriangle& whole, std::vector<VEXScreenTriangle>& pieces) {
  VEXScreenTriangle middle = whole;
  for (int i = 0; i < 3; ++i) {
    const int next = (i + 1) % 3;
    // Corner i of the middle piece halves the side from i to i + 1, so the piece at corner i needs
    // this one and the one before.
    middle.corners[i] = whole.corners[i] + (whole.corners[next] - whole.corners[i]) / 2;
    middle.light[i] = (whole.light[i] + whole.light[next]) / 2;
    middle.along[i] = (whole.along[i] + whole.along[next]) / 2;
  }
  pieces.push_back(middle);
  for (int i = 0; i < 3; ++i) {
    const int before = (i + 2) % 3;
    VEXScreenTriangle corner = whole;
    corner.corners = {whole.corners[i], middle.corners[i], middle.corners[before]};
    corner.light = {whole.light[i], middle.light[i], middle.light[before]};
    corner.along = {whole.along[i], middle.along[i], middle.along[before]};
    pieces.push_back(corner);
  }
}

} // namespace

VEXHiddenSurfaces::VEXHiddenSurfaces(std::vector<VEXScreenTriangle> triangles, int width, int height)
    : _width(width), _height(height), _triangles(std::move(triangles)) {
  Fill();
  std::vector<Pair> order = Compare();
  for (int round = 0; round < rounds && CutCrossing(order); ++round) {
    Fill();
    order = Compare();
  }
  Sort(order);
}

VEXHiddenSurfaces::Plane VEXHiddenSurfaces::PlaneOf(const VEXScreenTriangle& triangle) {
  const auto& [a, b, c] = triangle.corners;
  // The determinant for Cramer's rule: corners (0, 0, 0), (10, 0, 5) and (0, 10, 0) give area 100,
  // alongX 0.5 and alongY 0.
  const double area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
  const auto [least, most] = std::minmax({a.z, b.z, c.z});
  // Without an area there is no slope, so the nearest depth stands for the whole triangle.
  if (area == 0) // seen from its edge
    return {least, 0, 0, least, most};
  const double alongX = ((b.z - a.z) * (c.y - a.y) - (c.z - a.z) * (b.y - a.y)) / area;
  const double alongY = ((c.z - a.z) * (b.x - a.x) - (b.z - a.z) * (c.x - a.x)) / area;
  return {a.z - alongX * a.x - alongY * a.y, alongX, alongY, least, most};
}

/// Calls f(spot, depth) for the spots whose middle lies in the triangle. Neighbours share none.
template <class F> void VEXHiddenSurfaces::ForEachSpot(const VEXScreenTriangle& triangle, const Plane& plane, F f) {
  const auto& [a, b, c] = triangle.corners;
  const auto [top, bottom] = std::minmax({a.y, b.y, c.y});
  // Takes the rows whose middle is inside, the lower border excluded: from 1.2 to 3.5 these are
  // rows 1 and 2, and a neighbour that begins at 3.5 gets row 3. Clamping keeps to the raster.
  const int first = static_cast<int>(std::clamp(std::ceil(top - 0.5), 0.0, double(_height)));
  const int last = static_cast<int>(std::clamp(std::ceil(bottom - 0.5), 0.0, double(_height)));
  for (int row = first; row < last; ++row) {
    const double y = row + 0.5;
    // Stay infinite if no side meets the row; then from becomes the width, to becomes 0 and no
    // spot is visited.
    double left = std::numeric_limits<double>::infinity(), right = -left;
    for (int i = 0; i < 3; ++i) {
      const VEXMathPoint *low = &triangle.corners[i], *high = &triangle.corners[(i + 1) % 3];
      if (low->y > high->y)
        std::swap(low, high);
      if (low->y <= y && y < high->y) {
        const double x = low->x + (high->x - low->x) * ((y - low->y) / (high->y - low->y));
        left = std::min(left, x);
        right = std::max(right, x);
      }
    }
    const int from = static_cast<int>(std::clamp(std::ceil(left - 0.5), 0.0, double(_width)));
    const int to = static_cast<int>(std::clamp(std::ceil(right - 0.5), 0.0, double(_width)));
    for (int column = from; column < to; ++column)
      f(_spots[std::size_t(row) * _width + column], plane.DepthAt(column + 0.5, y));
  }
}

void VEXHiddenSurfaces::Fill() {
  _spots.assign(std::size_t(_width) * _height, {std::numeric_limits<double>::infinity(), -1});
  _planes.resize(_triangles.size());
  for (int i = 0; i < static_cast<int>(_triangles.size()); ++i) {
    _planes[i] = PlaneOf(_triangles[i]);
    // Translucent triangles own no spot, as they hide nothing, but Compare needs their planes too.
    if (!_triangles[i].translucent)
      ForEachSpot(_triangles[i], _planes[i], [i](Spot& spot, double depth) {
        if (depth < spot.depth)
          spot = {depth, i};
      });
  }
}

std::vector<VEXHiddenSurfaces::Pair> VEXHiddenSurfaces::Compare() {
  std::vector<Pair> order;
  _seen.assign(_triangles.size(), 0);
  for (int i = 0; i < static_cast<int>(_triangles.size()); ++i) {
    int met = -1; // the last one, which most often is the next one too
    bool touched = false;
    ForEachSpot(_triangles[i], _planes[i], [&](const Spot& spot, double depth) {
      touched = true;
      const bool behind = spot.depth < depth - nothing;
      // An opaque triangle is seen where it owns a spot, a translucent one also where no opaque
      // one lies clearly in front.
      _seen[i] |= spot.owner == i || (_triangles[i].translucent && !behind);
      if (spot.owner == i || spot.owner < 0 || spot.owner == met)
        return;
      // With the owner at depth 10, a triangle at 10.3 is behind and painted first; one at 10.2 is
      // not, and gets a pair only if translucent, to be painted after the owner.
      if (behind)
        order.emplace_back(i, spot.owner);
      else if (_triangles[i].translucent)
        order.emplace_back(spot.owner, i);
      met = spot.owner;
    });
    if (!touched &&
        !_triangles[i].translucent) { // it slips between the middles of the spots, unless its face is seen there anyway
      const auto& [a, b, c] = _triangles[i].corners;
      const VEXMathPoint middle((a.x + b.x + c.x) / 3, (a.y + b.y + c.y) / 3, (a.z + b.z + c.z) / 3);
      const int owner = SpotAt(middle.x, middle.y).owner;
      _seen[i] = !(owner >= 0 && _triangles[owner].item == _triangles[i].item) && !IsCovered(middle);
    }
  }
  // Sort would wait in vain for a triangle that is never painted.
  std::erase_if(order, [this](const Pair& pair) { return !_seen[pair.first] || !_seen[pair.second]; });
  // The binary search in CutCrossing and the ranges in Sort rely on this order.
  std::sort(order.begin(), order.end());
  order.erase(std::unique(order.begin(), order.end()), order.end());
  return order;
}

bool VEXHiddenSurfaces::CutCrossing(const std::vector<Pair>& order) {
  std::vector<char> crossing(_triangles.size(), 0);
  bool any = false;
  for (const auto& [first, second] : order)
    if (first < second && std::binary_search(order.begin(), order.end(), Pair(second, first)))
      for (const int i : {first, second})
        if (SizeOf(_triangles[i]) > smallest)
          crossing[i] = any = true;
  if (!any)
    return false;
  std::vector<VEXScreenTriangle> triangles;
  for (std::size_t i = 0; i < _triangles.size(); ++i)
    if (crossing[i])
      Cut(_triangles[i], triangles);
    else if (_seen[i])
      triangles.push_back(_triangles[i]);
  _triangles = std::move(triangles);
  return true;
}

void VEXHiddenSurfaces::Sort(const std::vector<Pair>& order) {
  const int count = static_cast<int>(_triangles.size());
  // waitsFor counts the pairs that hold a triangle back. Once firstAfter is summed up, the pairs
  // led by i stand from firstAfter[i] up to firstAfter[i + 1]: (0, 2), (0, 3), (2, 3) among four
  // triangles give 0, 2, 2, 3, 3.
  std::vector<int> waitsFor(count, 0), firstAfter(count + 1, 0);
  for (const auto& [first, second] : order) {
    ++waitsFor[second];
    ++firstAfter[first + 1];
  }
  for (int i = 0; i < count; ++i)
    firstAfter[i + 1] += firstAfter[i];

  std::vector<int> farFirst;
  for (int i = 0; i < count; ++i)
    if (_seen[i])
      farFirst.push_back(i);
  const auto nearer = [this](int i, int j) {
    const double a = DepthOf(_triangles[i]), b = DepthOf(_triangles[j]);
    // The index decides between equal depths, so the same input gives the same order.
    return a != b ? a < b : i > j;
  };
  std::sort(farFirst.begin(), farFirst.end(), [&](int i, int j) { return nearer(j, i); });

  std::vector<VEXScreenTriangle> painted;
  std::priority_queue<int, std::vector<int>, decltype(nearer)> ready(nearer); // the farthest on top
  std::vector<char> done(count, 0);
  for (const int i : farFirst)
    if (waitsFor[i] == 0)
      ready.push(i);
  std::size_t next = 0; // in case all that are left wait for each other
  while (painted.size() < farFirst.size()) {
    while (ready.empty()) {
      // A ring of pairs leaves nothing ready; the farthest triangle not yet painted breaks it.
      if (!done[farFirst[next]])
        ready.push(farFirst[next]);
      ++next;
    }
    const int i = ready.top();
    ready.pop();
    // One that was pushed to break a ring is pushed again when its last pair is counted down.
    if (std::exchange(done[i], 1))
      continue;
    painted.push_back(_triangles[i]);
    for (int k = firstAfter[i]; k < firstAfter[i + 1]; ++k)
      if (--waitsFor[order[k].second] == 0)
        ready.push(order[k].second);
  }
  _triangles = std::move(painted);
}

VEXHiddenSurfaces::Spot VEXHiddenSurfaces::SpotAt(double x, double y) const {
  const bool isInside = x >= 0 && x < _width && y >= 0 && y < _height;
  return isInside ? _spots[static_cast<std::size_t>(y) * _width + static_cast<std::size_t>(x)]
                  : Spot{std::numeric_limits<double>::infinity(), -1};
}

bool VEXHiddenSurfaces::IsCovered(const VEXMathPoint& pixel, bool outline) const {
  constexpr double resting = 1.5; // what lies on a face is not behind it
  if (SpotAt(pixel.x, pixel.y).owner < 0)
    return false;
  for (const double dy : {-0.5, 0.5}) // a line along a border may lie on the face next to this spot
    for (const double dx : {-0.5, 0.5}) {
      const Spot spot = SpotAt(pixel.x + dx, pixel.y + dy);
      // Owners are indices from before Sort, which _planes still follows and _triangles no longer
      // does. The plane is taken at the pixel itself, so that a steep face doesn't hide what lies
      // on it; an outline goes by the raw depths, where an empty spot is infinitely far.
      if (outline ? spot.depth > pixel.z - resting
                  : spot.owner >= 0 && _planes[spot.owner].DepthAt(pixel.x, pixel.y) > pixel.z - resting)
        return false;
    }
  return true;
}
