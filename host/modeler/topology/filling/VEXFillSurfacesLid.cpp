/*
 * Covers a closed contour with one spline surface of heights over a plane. Cover turns away steep
 * or self-crossing contours, samples the sides in plane coordinates with their slopes and bends,
 * has VEXLidHeights fit the heights, and tries again with more arcs until the deviations are small
 * enough. VEXFillOverPlane and VEXFillOverBend only choose the plane, the grid and those arcs.
 * Departures are asked of tangent sides alone, so isTangent must be tested before Leave.
 */
#include <algorithm>
#include <array>
#include <numeric>

#include "VEXFillSurfaces.h"
#include "VEXKernel.h"
#include "VEXLidHeights.h"

// Sums the cross products of neighbouring points about their middle; the sum is normal to the
// plane of largest area, and twice that area long. Each side gives points up to 0.95, as its end
// starts the next. Needs at least one side.
gp_Ax2 VEXFindContourPlane(const VEXFillSides& sides) {
  std::vector<gp_XYZ> points;
  for (const VEXFillSide& side : sides)
    for (int i = 0; i < 20; ++i)
      points.push_back(VEXToKernel(side.GetPoint(i / 20.0)).XYZ());
  const gp_XYZ middle = std::accumulate(points.begin(), points.end(), gp_XYZ()) / static_cast<double>(points.size());
  gp_XYZ normal;
  double round = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const gp_XYZ &from = points[i], &to = points[(i + 1) % points.size()];
    normal += (from - middle) ^ (to - middle);
    round += (to - from).Modulus();
  }
  const gp_XYZ along = VEXToKernel(sides[0].end).XYZ() - VEXToKernel(sides[0].start).XYZ();
  // Twice the area over the way round is about the width of a slit: 10 long and 1e-8 wide gives
  // 2e-7 / 20 = 1e-8, below the limit.
  if (normal.Modulus() <= 1e-7 * round) // of a slit that is its width
    throw VEXError("The contour of a filling surface encloses nothing");
  const gp_Dir up(normal);
  // gp_Ax2 refuses an x direction parallel to its normal, and a closed first side has no chord at
  // all.
  return (up.XYZ() ^ along).Modulus() > 1e-9 * (1 + along.Modulus()) ? gp_Ax2(middle, up, along) : gp_Ax2(middle, up);
}

namespace {

VEXMathPoint ToPlane(const gp_Ax2& plane, const VEXMathPoint& point) {
  const gp_Vec from(plane.Location(), VEXToKernel(point));
  return {from * plane.XDirection(), from * plane.YDirection(), from * plane.Direction()};
}

/// Rising borders cross each other, or themselves, when they are seen from above. Next to a corner no border crosses
/// the next, though they may leave it in one direction. There are as many samples on each side.
bool IsSimple(const VEXLidSamples& samples, std::size_t sides) {
  const std::size_t n = samples.size(), ofSide = n / sides;
  const auto areBesideCorner = [&](std::size_t i, std::size_t k) {
    // Shifts by a quarter of a side, so that the segments round a corner fall into the first half
    // of one side. With 8 samples a side, segments 6 to 9 become 8 to 11, places 0 to 3 of the
    // second side.
    const std::size_t near = ofSide / 4, one = (i + near) % n, other = (k + near) % n;
    return one / ofSide == other / ofSide && one % ofSide < 2 * near && other % ofSide < 2 * near;
  };
  // Whether p and q lie on two sides of the line through a and b: what lies on it doesn't cross it.
  const auto parts = [](const VEXLidSample& a, const VEXLidSample& b, const VEXLidSample& p, const VEXLidSample& q) {
    const double x = b.x - a.x, y = b.y - a.y;
    const auto sideOf = [&](const VEXLidSample& at) {
      const double toX = at.x - a.x, toY = at.y - a.y, area = x * toY - y * toX;
      return std::abs(area) < 1e-9 * std::hypot(x, y) * std::hypot(toX, toY) ? 0 : area;
    };
    return sideOf(p) * sideOf(q) < 0;
  };
  for (std::size_t i = 0; i < n; ++i)
    for (std::size_t k = i + 2; k < n; ++k) {
      const VEXLidSample &a = samples[i], &b = samples[i + 1], &c = samples[k], &d = samples[(k + 1) % n];
      // Neighbouring segments share a sample and are left out: k starts at i + 2, and the last
      // segment isn't held against the first.
      if ((i > 0 || k + 1 < n) && !areBesideCorner(i, k) && parts(a, b, c, d) && parts(c, d, a, b))
        return false;
    }
  return true;
}

gp_XYZ InPlane(const gp_Ax2& plane, const VEXMathVector& vector) {
  const gp_Vec v = VEXToKernel(vector);
  return {v * plane.XDirection(), v * plane.YDirection(), v * plane.Direction()};
}

bool IsSteep(const VEXFillSide& side, const gp_Ax2& plane) {
  for (int i = 0; i <= 20; ++i) {
    const gp_XYZ along = InPlane(plane, side.way.GetDerivative(i / 20.0));
    // TakeSample divides by normal.Z and by the level length of the border, so tangent sides must
    // pass this first. The limits are about 78 degrees for the surface and 84 for the border.
    if (std::abs(InPlane(plane, side.way.Leave(i / 20.0).normal).Z()) < 0.2 ||
        std::hypot(along.X(), along.Y()) < 0.1 * along.Modulus())
      return true;
  }
  return false;
}

/// How the surface lies at both ends of a side: borders that meet at an angle tell it.
std::array<std::optional<VEXMathVector>, 2> FindNormals(const VEXFillSides& sides, std::size_t i) {
  const auto between = [](const VEXFillSide& side, const VEXFillSide& next) -> std::optional<VEXMathVector> {
    const VEXMathVector one = side.way.GetDerivative(1), other = next.way.GetDerivative(0), normal = one ^ other;
    // Borders within about 6 degrees of one line tell no normal; nor do derivatives of length 0,
    // which also fail this test.
    if (!(normal.Norm() > 0.1 * one.Norm() * other.Norm()))
      return {};
    return normal / normal.Norm();
  };
  const std::size_t n = sides.size();
  return {between(sides[(i + n - 1) % n], sides[i]), between(sides[i], sides[(i + 1) % n])};
}

/// By how much the borders at both ends of a side contradict what it touches.
std::array<double, 2> FindContradictions(const VEXFillSides& sides, std::size_t i) {
  const auto normals = FindNormals(sides, i);
  std::array<double, 2> contradictions = {};
  for (const std::size_t end : {0, 1})
    if (sides[i].isTangent && normals[end])
      contradictions[end] = (sides[i].way.Leave(static_cast<double>(end)).normal ^ *normals[end]).Norm();
  return contradictions;
}

/// How many arcs of a lid a side runs through.
double CountArcs(const VEXFillSide& side, const gp_Ax2& plane, const VEXLidAxis& x, const VEXLidAxis& y) {
  constexpr int steps = 20;
  double arcs = 0;
  VEXMathPoint before = ToPlane(plane, side.GetPoint(0));
  for (int i = 1; i <= steps; ++i) {
    const VEXMathPoint next = ToPlane(plane, side.GetPoint(double(i) / steps));
    arcs += std::hypot((next.x - before.x) / x.step, (next.y - before.y) / y.step,
                       (next.z - before.z) / std::max(x.step, y.step));
    before = next;
  }
  return arcs;
}

/// What a slope counts: little next to a corner that contradicts it. A lid that had to follow both would wave.
double GetTrust(double contradiction, double arcsFromCorner) {
  // With a contradiction of 0.001 or more, trust is 0 at the corner, 0.125 after 1.5 arcs and 1
  // from 3 arcs on; with 0.0005 it starts at 0.5.
  const double fading = 1 - std::pow(std::min(1.0, arcsFromCorner / 3), 3);
  return 1 - fading * std::min(1.0, contradiction / 0.001);
}

VEXLidSample TakeSample(const VEXFillSide& side, const gp_Ax2& plane, double ratio) {
  const VEXMathPoint at = ToPlane(plane, side.GetPoint(ratio));
  VEXLidSample sample{at.x, at.y, at.z, side.isTangent};
  if (!side.isTangent)
    return sample;
  const VEXDeparture leave = side.way.Leave(ratio);
  const gp_XYZ along = InPlane(plane, side.way.GetDerivative(ratio)), away = InPlane(plane, leave.away),
               normal = InPlane(plane, leave.normal);
  const double length = std::hypot(along.X(), along.Y()), level = std::hypot(away.X(), away.Y());
  sample.acrossX = -along.Y() / length;
  sample.acrossY = along.X() / length;
  // The sense of the normal cancels out here. A normal of (-0.6, 0, 0.8) with across = (1, 0)
  // gives a slope of 0.75.
  sample.slope = -(normal.X() * sample.acrossX + normal.Y() * sample.acrossY) / normal.Z();
  // Converts a small error of slope into an angle about the border: where that is level and the
  // slope is 1, normal.Z squared is 0.5, and 0.01 of slope is 0.005 of angle.
  sample.turn = normal.Z() * normal.Z() * along.Modulus() / length;
  sample.awayX = away.X() / level;
  sample.awayY = away.Y() / level;
  // The second derivative of the height along the level direction: a curvature of 0.1 with
  // normal.Z and level both 0.8 gives 0.1 / 0.512, about 0.195.
  sample.bend = leave.curvature / (normal.Z() * level * level);
  return sample;
}

VEXLidSamples TakeSamples(const VEXFillSides& sides, const gp_Ax2& plane, const VEXLidAxis& x, const VEXLidAxis& y) {
  VEXLidSamples samples;
  for (std::size_t k = 0; k < sides.size(); ++k) {
    const auto [atStart, atEnd] = FindContradictions(sides, k);
    const double arcs = CountArcs(sides[k], plane, x, y);
    // Four samples an arc, at least 8. They lie in the middles of equal intervals, so none falls
    // on a corner, which two sides share.
    const int n = std::max(8, static_cast<int>(4 * arcs));
    for (int i = 0; i < n; ++i) {
      const double ratio = (i + 0.5) / n;
      VEXLidSample& sample = samples.emplace_back(TakeSample(sides[k], plane, ratio));
      sample.trust = std::min(GetTrust(atStart, ratio * arcs), GetTrust(atEnd, (1 - ratio) * arcs));
    }
  }
  return samples;
}

/// The way of a side in the plane.
Handle(Geom2d_BSplineCurve) Trace(const VEXFillSide& side, const gp_Ax2& plane, double tolerance) {
  const auto at = [&](double ratio) {
    const VEXMathPoint point = ToPlane(plane, side.GetPoint(ratio));
    return std::vector{point.x, point.y};
  };
  // The error compares both curves at the same ratio, so the fit keeps the parameter of the side
  // as well as its shape.
  VEXFitSource source{2,
                      {},
                      [&](double ratio, int) { return at(ratio); },
                      [&](double ratio, const std::vector<double>& fitted) {
                        const std::vector<double> real = at(ratio);
                        return std::hypot(real[0] - fitted[0], real[1] - fitted[1]);
                      }};
  source.breaks = VEXSortBreaks(side.way.GetBreaks());
  return VEXMakeSpline2d(VEXFitWithin(source, VEXFitKnots(5, {{0, 3}, {1, 3}}), tolerance, 100));
}

struct Arcs {
  int x, y;
};

/// The first of these lids that will do; the last may lean away.
VEXLid Cover(const gp_Ax2& plane, const VEXFillSides& sides, const VEXMathPoint* through, double tolerance, bool square,
             std::initializer_list<Arcs> choice) {
  if (std::any_of(sides.begin(), sides.end(),
                  [&](const VEXFillSide& side) { return side.isTangent && IsSteep(side, plane); }))
    return {};
  // Steps this long make CountArcs next to nothing, so each side gets the least number of 8
  // samples, the equal count that IsSimple needs.
  const VEXLidAxis endless(0, 1e300, 1);
  VEXLidSamples samples = TakeSamples(sides, plane, endless, endless);
  if (!IsSimple(samples, sides.size()))
    return {};
  const auto [left, right] = std::minmax_element(
      samples.begin(), samples.end(), [](const VEXLidSample& a, const VEXLidSample& b) { return a.x < b.x; });
  const auto [low, high] = std::minmax_element(samples.begin(), samples.end(),
                                               [](const VEXLidSample& a, const VEXLidSample& b) { return a.y < b.y; });
  // Leaves a tenth free at either end: from 0 to 10 the width is 12 and x is -1. The four
  // iterators point into samples, which the loop below replaces, so they can't be used there.
  double width = 1.2 * (right->x - left->x), depth = 1.2 * (high->y - low->y);
  if (square)
    width = depth = std::max(width, depth);
  const double x = (left->x + right->x - width) / 2, y = (low->y + high->y - depth) / 2;
  const bool touches = std::any_of(sides.begin(), sides.end(), [](const VEXFillSide& side) { return side.isTangent; });
  for (const Arcs& arcs : choice) {
    const VEXLidAxis alongX(x, width, arcs.x), alongY(y, depth, arcs.y);
    samples = TakeSamples(sides, plane, alongX, alongY);
    // Added only after IsSimple, which takes all samples for a ring. It brings a height but no
    // slope.
    if (through) {
      const VEXMathPoint at = ToPlane(plane, *through);
      samples.push_back({at.x, at.y, at.z});
    }
    const VEXLidHeights heights(alongX, alongY, samples);
    const auto [gap, lean] = heights.GetDeviation(samples);
    if (!square && gap > 20 * tolerance) // too far for more arcs to help
      return {};
    // A gap beyond the tolerance is never accepted, a lean only from the last choice: 0.002 with 8
    // arcs goes on to 14, with 24 it is returned in the lid. Addresses are compared, so arcs has
    // to stay a reference.
    if (gap > tolerance || (lean > 5e-4 && &arcs != choice.end() - 1))
      continue;
    VEXLid lid{heights.MakeSurface(plane), {}, lean, !touches && heights.IsBowl(samples, tolerance)};
    for (const VEXFillSide& side : sides)
      lid.sides.push_back(Trace(side, plane, tolerance / 10));
    return lid;
  }
  return {};
}

/// The plane to which what the sides touch is least steep. Along x it bends most.
std::optional<gp_Ax2> FindPlaneOfBend(const gp_Ax2& own, const VEXFillSides& sides) {
  std::vector<gp_XYZ> normals;
  for (const VEXFillSide& side : sides)
    for (int i = 0; side.isTangent && i <= 20; ++i)
      normals.push_back(
          VEXToKernel(side.way.GetDerivative(i / 20.0) ^ side.way.Leave(i / 20.0).away).XYZ().Normalized());
  gp_XYZ up, across;
  for (const gp_XYZ& one : normals)
    for (const gp_XYZ& other : normals)
      if (const gp_XYZ apart = one - other; apart.Modulus() > across.Modulus())
        up = one + other, across = apart;
  // Normals less than about 6 degrees apart make no bend. up isn't a unit vector: for normals 90
  // degrees apart it is 1.41 long, so its cosine to the own direction has to reach 0.35.
  if (across.Modulus() < 0.1 || std::abs(up * own.Direction().XYZ()) < 0.5) // or it would be seen edge on
    return {};
  return gp_Ax2(own.Location(), up, across);
}

} // namespace

VEXLid VEXFillOverPlane(const gp_Ax2& plane, const VEXFillSides& sides, const VEXMathPoint* through, double tolerance) {
  return Cover(plane, sides, through, tolerance, true, {{8, 8}, {14, 14}, {24, 24}});
}

VEXFillSides VEXMeetWhereNoLidFollows(const gp_Ax2& plane, const VEXFillSides& sides) {
  VEXFillSides looser = sides;
  for (std::size_t i = 0; i < sides.size(); ++i) {
    const auto [atStart, atEnd] = FindContradictions(sides, i);
    // The contradictions are sines, so a side stays tangent up to about 0.57 degrees at both
    // corners.
    looser[i].isTangent =
        sides[i].isTangent && !IsSteep(sides[i], plane) && std::max(atStart, atEnd) <= VEXLid::sureLean;
  }
  return looser;
}

VEXLid VEXFillOverBend(const gp_Ax2& own, const VEXFillSides& sides, const VEXMathPoint* through, double tolerance) {
  const std::optional<gp_Ax2> plane = FindPlaneOfBend(own, sides);
  // x runs across the bend, so it alone gets many arcs.
  return plane ? Cover(*plane, sides, through, tolerance, false, {{100, 14}, {400, 14}}) : VEXLid();
}
