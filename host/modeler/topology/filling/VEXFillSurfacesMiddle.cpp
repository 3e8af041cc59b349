/*
 * Fills a contour of three or more sides with one four-sided patch at each corner, all meeting in
 * a common middle. VEXFillRoundMiddle finds a level middle and a width, lets MakeSpokes draw a
 * curve from the middle of each side to that point, then closes each patch with two half sides and
 * two spokes. Neighbouring patches share a spoke with its normals, so both are led away from it in
 * the same tangent plane. VEXIsSeenFromMiddle checks beforehand or apart from this how the contour
 * turns about the same level middle.
 */
#include <numeric>

#include "VEXError.h"
#include "VEXFillSurfaces.h"

namespace {

VEXMathVector UnitOf(const VEXMathVector& vector) {
  const double length = vector.Norm();
  // Written as a negation so that a length that is not a number throws too.
  if (!(length > 1e-12))
    throw VEXError("The sides of this contour leave no room for a surface");
  return vector / length;
}

/// A line from the middle of a side to the middle of the contour, with the normals of the surface along it.
struct Spoke {
  VEXMathPoint poles[4];
  VEXMathVector normals[2];

  VEXMathPoint GetPoint(double t) const {
    const double s = 1 - t;
    // The four Bernstein weights add up to 1, so the first pole needs no term once the others are
    // taken relative to it.
    const auto from = [&](int i) { return poles[i] - poles[0]; };
    return poles[0] + from(1) * (3 * s * s * t) + from(2) * (3 * s * t * t) + from(3) * (t * t * t);
  }
  VEXMathVector GetDerivative(double t) const {
    const double s = 1 - t;
    return (poles[1] - poles[0]) * (3 * s * s) + (poles[2] - poles[1]) * (6 * s * t) +
           (poles[3] - poles[2]) * (3 * t * t);
  }
  /// To the left, seen from above, of whoever goes to the middle.
  VEXMathVector GetLeft(double t) const {
    const VEXMathVector along = UnitOf(GetDerivative(t)), normal = normals[0] * (1 - t) + normals[1] * t;
    return UnitOf(normal ^ along);
  }

  VEXPatchSide Inwards() const {
    return {[this](double t) { return GetPoint(t); }, [this](double t) { return GetDerivative(t); },
            [this](double t) { return GetLeft(t); }};
  }
  // The same curve walked back from the middle, for the next patch. Its left is then the other
  // side, hence the minus signs.
  VEXPatchSide Outwards() const {
    return {[this](double t) { return GetPoint(1 - t); }, [this](double t) { return -GetDerivative(1 - t); },
            [this](double t) { return -GetLeft(1 - t); }};
  }
};

/// Of a square its side, of a strip about twice what it is wide.
double WidthOf(const VEXFillSides& sides, const VEXMathPoint& middle) {
  constexpr int steps = 16;
  double area = 0, round = 0;
  for (const VEXFillSide& side : sides)
    for (int i = 0; i < steps; ++i) {
      const VEXMathPoint from = side.GetPoint(double(i) / steps), to = side.GetPoint((i + 1.0) / steps);
      area += ((from - middle) ^ (to - middle)).Norm() / 2;
      round += from.DistanceTo(to);
    }
  // A square of 10 by 10 gives 4 * 100 / 40 = 10, a strip of 100 by 2 gives 800 / 204, about 3.9.
  return 4 * area / round;
}

/// A short side counts little.
VEXMathPoint MiddleOf(const VEXFillSides& sides) {
  VEXMathVector sum(0, 0, 0);
  double round = 0;
  for (const VEXFillSide& side : sides) {
    sum = sum + (side.GetPoint(0.5) - VEXMathPoint()) * side.way.GetLength();
    round += side.way.GetLength();
  }
  return VEXMathPoint() + sum / round;
}

/// A spoke that begins upright bends within the width, or it would lift all of a long contour.
std::vector<Spoke> MakeSpokes(const VEXFillSides& sides, const VEXMathPoint& level, double width,
                              const VEXMathPoint* through) {
  const std::size_t n = sides.size();
  std::vector<Spoke> spokes(n);
  VEXMathVector rise(0, 0, 0);
  for (std::size_t i = 0; i < n; ++i) {
    Spoke& spoke = spokes[i];
    spoke.poles[0] = sides[i].GetPoint(0.5);
    const VEXMathVector inwards = level - spoke.poles[0];
    VEXMathVector leave = UnitOf(inwards);
    if (sides[i].isTangent)
      leave = sides[i].way.Leave(0.5).away;
    spoke.normals[0] = UnitOf(sides[i].way.GetDerivative(0.5) ^ leave);
    const double reach = std::min(inwards.Norm(), width);
    spoke.poles[1] = spoke.poles[0] + leave * (reach / 3);
    // Nothing rises where a spoke leaves straight for the level middle. If four sides of a flat
    // square all leave upright with a reach of 8, each adds 1 upwards, the sideways parts cancel,
    // and the middle rises by 4.
    rise =
        rise + (leave - UnitOf(inwards)) * (reach / (2 * static_cast<double>(n))); // as lines from side to side would
  }
  const VEXMathPoint middle = through ? *through : level + rise;
  VEXMathVector up(0, 0, 0);
  // The cross products round the ring add up to its area vector, so the order of the sides decides
  // which way is up.
  for (std::size_t i = 0; i < n; ++i)
    up = up + ((spokes[i].poles[1] - middle) ^ (spokes[(i + 1) % n].poles[1] - middle));
  up = UnitOf(up);
  for (Spoke& spoke : spokes) {
    VEXMathVector arrive = spoke.poles[1] - middle;
    // Without its part along up, each spoke arrives in one common plane, which gives the patches a
    // shared tangent plane in the middle.
    arrive = UnitOf(arrive - up * (arrive * up));
    spoke.normals[1] = up;
    spoke.poles[3] = middle;
    spoke.poles[2] = middle + arrive * (middle.DistanceTo(spoke.poles[0]) / 3);
  }
  return spokes;
}

} // namespace

bool VEXIsSeenFromMiddle(const VEXFillSides& sides) {
  const VEXMathPoint middle = MiddleOf(sides);
  constexpr int steps = 16;
  std::vector<VEXMathVector> turns;
  VEXMathVector up(0, 0, 0);
  for (const VEXFillSide& side : sides)
    for (int i = 0; i < steps; ++i) {
      turns.push_back((side.GetPoint(double(i) / steps) - middle) ^ (side.GetPoint((i + 1.0) / steps) - middle));
      up = up + turns.back();
    }
  // Each chord has to turn about the middle the way the sum does. One that points straight at the
  // middle turns by zero and passes.
  return std::all_of(turns.begin(), turns.end(), [&](const VEXMathVector& turn) { return turn * up >= 0; });
}

std::vector<Handle(Geom_BSplineSurface)> VEXFillRoundMiddle(const VEXFillSides& sides, const VEXMathPoint* through,
                                                            double tolerance, bool mayLackNormals) {
  const std::size_t n = sides.size();
  if (n < 3)
    return {};
  const VEXMathPoint level = MiddleOf(sides);
  const double width = WidthOf(sides, level);
  const std::vector<Spoke> spokes = MakeSpokes(sides, level, width, through);
  std::vector<Handle(Geom_BSplineSurface)> patches;
  for (std::size_t i = 0; i < n; ++i) {
    // Adding n first keeps the unsigned index from wrapping at i = 0.
    const std::size_t before = (i + n - 1) % n;
    // The borders run head to tail: to the corner, on to the middle of side i, in along its spoke
    // and out along the one before. Their functions refer to the sides and spokes, which must
    // outlive the making of the patch.
    const VEXPatchSide borders[] = {sides[before].AsPatchSide(0.5, 1), sides[i].AsPatchSide(0, 0.5),
                                    spokes[i].Inwards(), spokes[before].Outwards()};
    patches.push_back(VEXMakePatch(borders, nullptr, tolerance, mayLackNormals, width));
    if (patches.back().IsNull())
      return {};
  }
  return patches;
}
