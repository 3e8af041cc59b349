/*
 * Widens a box by the places where a torus, a revolved or an extruded surface reaches farthest
 * along x, y and z, both ways. A grid of samples shows the humps, and Climb walks from the
 * promising ones towards their tops. Other kinds of surface, and those with huge parameter ranges,
 * are turned down before the box is touched.
 */
#include "VEXSurfaceExtremes.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

constexpr double endless = 1e6; // a parameter

/// Places across a range, so many to each smooth piece.
std::vector<double> Spread(double low, double high, int pieces) {
  // Up to three pieces give 24 steps and so 25 places, four pieces give 32 steps and 33 places.
  const int n = std::max(24, 8 * pieces);
  std::vector<double> at;
  for (int i = 0; i <= n; ++i)
    at.push_back(low + (high - low) * i / n);
  return at;
}

/// The highest place of a surface along an axis, uphill from a sample.
gp_Pnt Climb(const Adaptor3d_Surface& surface, double u, double v, double du, double dv, int axis, int sign) {
  gp_Pnt top = surface.Value(u, v);
  // A step is kept as long as some direction gains height and is halved when none does; after 14
  // halvings it is 1/16384 of the sample spacing.
  for (int halved = 0; halved < 14;) {
    bool isHigher = false;
    for (const auto& [byU, byV] : {std::pair(du, 0.0), {-du, 0.0}, {0.0, dv}, {0.0, -dv}}) {
      const double toU = std::clamp(u + byU, surface.FirstUParameter(), surface.LastUParameter()),
                   toV = std::clamp(v + byV, surface.FirstVParameter(), surface.LastVParameter());
      const gp_Pnt there = surface.Value(toU, toV);
      // Equal height is no gain, or the walk could wander on a flat top without end. With sign -1
      // the lowest place counts as the highest.
      if (sign * (there.Coord(axis) - top.Coord(axis)) <= 0)
        continue;
      top = there, u = toU, v = toV;
      isHigher = true;
    }
    if (!isHigher)
      du /= 2, dv /= 2, ++halved;
  }
  return top;
}

} // namespace

bool VEXAddExtremes(const Adaptor3d_Surface& surface, Bnd_Box& box) {
  const GeomAbs_SurfaceType type = surface.GetType();
  const double ends[] = {surface.FirstUParameter(), surface.LastUParameter(), surface.FirstVParameter(),
                         surface.LastVParameter()};
  if ((type != GeomAbs_Torus && type != GeomAbs_SurfaceOfRevolution && type != GeomAbs_SurfaceOfExtrusion) ||
      std::any_of(std::begin(ends), std::end(ends), [](double end) { return std::abs(end) > endless; }))
    return false;
  const std::vector<double> us = Spread(ends[0], ends[1], surface.NbUIntervals(GeomAbs_C2)),
                            vs = Spread(ends[2], ends[3], surface.NbVIntervals(GeomAbs_C2));
  const std::size_t nu = us.size(), nv = vs.size();
  std::vector<gp_Pnt> points;
  for (const double u : us)
    for (const double v : vs)
      points.push_back(surface.Value(u, v));
  for (const int axis : {1, 2, 3})
    for (const int sign : {1, -1}) {
      const auto height = [&](std::size_t i, std::size_t j) { return sign * points[i * nv + j].Coord(axis); };
      std::size_t top = 0;
      for (std::size_t k = 0; k < points.size(); ++k)
        if (sign * (points[k].Coord(axis) - points[top].Coord(axis)) > 0)
          top = k;
      // A hump that is hardly lower may rise higher between the samples.
      const double rise = 0.02 * points[top].Distance(points[points.size() / 2]);
      for (std::size_t i = 0; i < nu; ++i)
        for (std::size_t j = 0; j < nv; ++j) {
          const double here = height(i, j);
          // Strict towards the lower index only, so that in a row of three equal samples just the
          // first can be a hump.
          const bool isHump = (i == 0 || height(i - 1, j) < here) && (i + 1 == nu || height(i + 1, j) <= here) &&
                              (j == 0 || height(i, j - 1) < here) && (j + 1 == nv || height(i, j + 1) <= here);
          // With the top at 10 and 50 away from the middle sample, rise is 1, so humps above 9 are
          // climbed as well.
          if (i * nv + j == top || (isHump && here > sign * points[top].Coord(axis) - rise))
            box.Add(Climb(surface, us[i], vs[j], us[1] - us[0], vs[1] - vs[0], axis, sign));
        }
    }
  return true;
}
