#include "VEX2DPolygonGP.h"

#include <numeric>

namespace {

/// Cuts a polygon into triangles, one corner after the other; those that look inwards have to wait.
std::vector<int> Triangulate(const float* points, int n) {
  const auto side = [points](int a, int b, int c) { // above 0: c lies to the left of the way from a to b
    const float *p = points + 3 * a, *q = points + 3 * b, *r = points + 3 * c;
    return (q[0] - p[0]) * (r[1] - p[1]) - (q[1] - p[1]) * (r[0] - p[0]);
  };
  std::vector<int> left(static_cast<std::size_t>(std::max(n, 0))), corners;
  std::iota(left.begin(), left.end(), 0);
  float area = 0;
  for (int i = 2; i < n; ++i)
    area += side(0, i - 1, i);
  if (area < 0)
    std::reverse(left.begin(), left.end());
  for (std::size_t i = 0, tries = 0; left.size() > 2; ++tries) {
    const std::size_t size = left.size();
    const int a = left[i % size], b = left[(i + 1) % size], c = left[(i + 2) % size];
    const bool isEar =
        side(a, b, c) >= 0 && std::none_of(left.begin(), left.end(), [&](int p) {
          return p != a && p != b && p != c && side(a, b, p) > 0 && side(b, c, p) > 0 && side(c, a, p) > 0;
        });
    if (!isEar && tries < size) { // an outline that crosses itself has none at last
      ++i;
      continue;
    }
    corners.insert(corners.end(), {a, b, c});
    left.erase(left.begin() + static_cast<std::ptrdiff_t>((i + 1) % size));
    tries = 0;
  }
  return corners;
}

} // namespace

VEX2DPolygonGP::VEX2DPolygonGP(const float* points, int n, int filled) : VEXClass(points, n) {
  if (filled)
    _corners = Triangulate(GetPoints(), n);
}

void VEX2DPolygonGP::DrawOn(VEXRender& render) {
  if (!_corners.empty())
    return render.DrawTriangles(GetPoints(), GetNbPoints(), _corners);
  std::vector<float> closed(GetPoints(), GetPoints() + 3 * GetNbPoints());
  if (!closed.empty())
    closed.insert(closed.end(), {closed[0], closed[1], closed[2]});
  render.DrawPolyline(closed.data(), static_cast<int>(closed.size() / 3));
}
