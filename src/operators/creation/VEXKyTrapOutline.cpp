/*
 * Builds outlines without repeated corners, either from given corners, as the convex hull of loose
 * points, or by moving the corners of another outline outwards. Round and Widen return through the
 * constructor, which works out the box and drops doubles. It reads the first corner at once, so
 * the list must not be empty.
 */
#include "VEXKyTrapOutline.h"

VEXKyTrapOutline::VEXKyTrapOutline(std::vector<VEXMathPoint2D> corners) : _corners(std::move(corners)) {
  _low = _high = _corners.front();
  for (const VEXMathPoint2D& corner : _corners) {
    _low = {std::min(_low.x, corner.x), std::min(_low.y, corner.y)};
    _high = {std::max(_high.x, corner.x), std::max(_high.y, corner.y)};
  }
  // The tolerance comes from the box, which must be complete by now: a smaller side of 5 gives
  // 0.0005.
  const auto areOne = [near = GetWidth() / 10000](const VEXMathPoint2D& a, const VEXMathPoint2D& b) {
    return a.DistanceTo(b) <= near; // at a tip they differ by rounding
  };
  _corners.erase(std::unique(_corners.begin(), _corners.end(), areOne), _corners.end());
  while (_corners.size() > 1 && areOne(_corners.front(), _corners.back()))
    _corners.pop_back();
}

VEXKyTrapOutline VEXKyTrapOutline::Round(std::vector<VEXMathPoint2D> points) {
  std::sort(points.begin(), points.end(),
            [](const VEXMathPoint2D& a, const VEXMathPoint2D& b) { return std::pair(a.x, a.y) < std::pair(b.x, b.y); });
  std::vector<VEXMathPoint2D> corners;
  for (int side = 0; side < 2; ++side) { // the lower one, and back along the upper one
    const std::size_t from = corners.size();
    for (const VEXMathPoint2D& point : points) {
      // Drops the last corner while it makes no left turn, including one on a straight run: of
      // (0,0), (1,0), (2,0) the middle goes. Counting from the start of this pass protects the
      // lower side during the second.
      while (corners.size() >= from + 2 && ((corners.back() - corners.end()[-2]) ^ (point - corners.back())) <= 0)
        corners.pop_back();
      corners.push_back(point);
    }
    std::reverse(points.begin(), points.end());
  }
  return VEXKyTrapOutline(std::move(corners));
}

VEXKyTrapOutline VEXKyTrapOutline::Widen(double distance) const {
  const std::size_t number = _corners.size();
  const auto corner = [&](std::size_t i) { return _corners[i % number]; };
  // Twice the signed area; its sign tells which way round the corners run, and so which side is
  // outside.
  double area = 0;
  for (std::size_t i = 0; i < number; ++i)
    area += (corner(i) - _corners[0]) ^ (corner(i + 1) - _corners[0]);
  const auto outwards = [&](const VEXMathVector2D& side) { // across it
    const VEXMathDirection2D along(side);
    return area >= 0 ? VEXMathVector2D(along.y, -along.x) : VEXMathVector2D(-along.y, along.x);
  };
  std::vector<VEXMathPoint2D> moved;
  for (std::size_t i = 0; i < number; ++i) {
    const VEXMathVector2D before = corner(i) - corner(i + number - 1), after = corner(i + 1) - corner(i);
    // The corner moves along the sum of both outward directions, so distance is measured there and
    // not square to the sides: a square's corner moved by 1 leaves each side by about 0.71.
    const VEXMathVector2D between = outwards(before) + outwards(after);
    // At the tip of a spike the sides look apart.
    moved.push_back(corner(i) + VEXMathDirection2D(between.Norm() > 1e-6 ? between : before) * distance);
  }
  return VEXKyTrapOutline(std::move(moved));
}

std::vector<VEXMathPoint2D> VEXKyTrapOutline::GetClosed() const {
  std::vector<VEXMathPoint2D> closed = _corners;
  closed.push_back(closed.front());
  return closed;
}
