/*
 * Moves the points of a curve along a direction until they meet a surface, and leaves the stepping
 * to VEXFollowFeet through the callbacks of a VEXFootFinder. All is measured in axes whose third
 * is the direction, so that a point and its foot coincide when seen from above. Find pierces the
 * surface afresh, Follow improves a neighbouring foot by Newton steps, and FindFold solves for the
 * place where the surface turns away from view. Each of them passes its result through Take, which
 * holds it to the limits. Crossings of the curve with lines on the surface give further
 * parameters, for stretches that the usual steps would pass over.
 */
#include "VEXProjectedCurve.h"

#include <GeomAdaptor_Surface.hxx>
#include <gp_Mat.hxx>

#include <algorithm>

#include "VEXFollowedFeet.h"
#include "VEXKernelGuard.h"

namespace {

using Limits = VEXNearestOnSurface::Limits;

using Outline = std::vector<gp_XY>;

/// The sides of a surface, seen from above, and lines between them: a tube or a ball ends for the eye where it has no
/// side.
std::vector<Outline> LinesOf(const std::function<gp_XY(double u, double v)>& surface, const Limits& limits) {
  // Gives ten outlines of 33 points, five each way. The first and last line are the sides
  // themselves: for a range from 0 to 8 the lines lie at 0, 2, 4, 6 and 8.
  constexpr int parts = 32, lines = 4;
  const auto at = [](double low, double high, int i, int n) { return low + (high - low) * i / n; };
  std::vector<Outline> all;
  for (int line = 0; line <= lines; ++line) {
    const double u = at(limits.uLow, limits.uHigh, line, lines), v = at(limits.vLow, limits.vHigh, line, lines);
    Outline alongU, alongV;
    for (int i = 0; i <= parts; ++i) {
      alongU.push_back(surface(at(limits.uLow, limits.uHigh, i, parts), v));
      alongV.push_back(surface(u, at(limits.vLow, limits.vHigh, i, parts)));
    }
    all.insert(all.end(), {std::move(alongU), std::move(alongV)});
  }
  return all;
}

/// The middles between the places where a curve, seen from above, crosses the lines of a surface: what it passes
/// between two of the usual steps would be missed.
std::vector<double> MiddlesBetweenLines(const std::function<gp_XY(double t)>& way, const std::vector<double>& steps,
                                        const std::vector<Outline>& lines) {
  // Each step is cut into four straight pieces, so that a bent curve is still crossed close to
  // where it really is.
  constexpr int finer = 4;
  std::vector<double> crossings;
  double before = steps.front();
  gp_XY from = way(before);
  for (std::size_t i = 1; i < steps.size(); ++i)
    for (int k = 1; k <= finer; ++k) {
      const double next = steps[i - 1] + (steps[i] - steps[i - 1]) * k / finer;
      const gp_XY to = way(next), along = to - from;
      for (const Outline& line : lines)
        for (std::size_t part = 1; part < line.size(); ++part) {
          const gp_XY across = line[part] - line[part - 1], apart = line[part - 1] - from;
          // Solves from + ratio * along = line[part - 1] + there * across. Both lie from 0 to 1 if
          // the pieces cross. For parallel pieces the area is 0, and the check for that comes
          // before the quotients are looked at.
          const double area = along ^ across, ratio = (apart ^ across) / area, there = (apart ^ along) / area;
          if (area != 0 && ratio >= 0 && ratio <= 1 && there >= 0 && there <= 1)
            crossings.push_back(before + ratio * (next - before));
        }
      before = next, from = to;
    }
  // Within a piece the crossings come in the order of the lines, not of the curve.
  std::sort(crossings.begin(), crossings.end());
  std::vector<double> middles;
  // A crossing at a corner of an outline is found by both of its pieces. Such twins have no
  // stretch between them, while crossings at 0.40 and 0.44 give 0.42.
  const double near = 1e-6 * (steps.back() - steps.front());
  for (std::size_t i = 1; i < crossings.size(); ++i)
    if (crossings[i] - crossings[i - 1] > near)
      middles.push_back((crossings[i - 1] + crossings[i]) / 2);
  return middles;
}

/// Where the points of a curve meet a surface when they are moved along a direction.
class Shadow {
public:
  Shadow(const Adaptor3d_Curve& curve, const gp_Dir& direction, const Handle(Geom_Surface) & surface,
         const Limits& limits, double tolerance)
      : _curve(curve), _axes(gp::Origin(), direction), _x(_axes.XDirection()), _y(_axes.YDirection()),
        _along(_axes.Direction()), _onto(new GeomAdaptor_Surface(surface)), _limits(limits), _tolerance(tolerance),
        _uPeriod(surface->IsUPeriodic() ? surface->UPeriod() : 0),
        _vPeriod(surface->IsVPeriodic() ? surface->VPeriod() : 0) {}

  std::vector<VEXFoot> Find(double t, const VEXPierce&) const;
  std::optional<VEXFoot> Follow(double t, const VEXFoot& next) const;
  std::optional<VEXFoot> FindFold(const VEXFoot& last) const;
  /// Beside a fold a hair aside is far along the direction, where it doesn't show.
  double Stray(const VEXFoot& foot, double u, double v) const {
    // An offset of 0.001 aside and 1 along the direction counts as 0.011.
    const gp_Vec off(Place(foot.u, foot.v), Place(u, v));
    return std::hypot(off * _x, off * _y) + std::abs(off * _along) / 100;
  }
  gp_XY See(const gp_Pnt& point) const { return {gp_Vec(point.XYZ()) * _x, gp_Vec(point.XYZ()) * _y}; }
  gp_Pnt Place(double u, double v) const { return _onto->Value(u, v); }

private:
  std::optional<VEXFoot> Take(double t, double u, double v, const gp_Vec& su, const gp_Vec& sv,
                              const gp_Vec& left) const;
  /// By which nothing can be told apart, so far from the origin.
  static double Rounding(const gp_Pnt& point) { return 1e-10 + 1e-14 * point.XYZ().Modulus(); }

  const Adaptor3d_Curve& _curve;
  const gp_Ax2 _axes;
  const gp_Vec _x, _y, _along;
  const Handle(GeomAdaptor_Surface) _onto; // it keeps the patch that it met last
  const Limits _limits;
  // A period of 0 stands for a surface that isn't periodic that way.
  const double _tolerance, _uPeriod, _vPeriod;
};

/// What lies beyond a border by no more than the tolerance lies on it: a way along a border isn't torn.
std::optional<VEXFoot> Shadow::Take(double t, double u, double v, const gp_Vec& su, const gp_Vec& sv,
                                    const gp_Vec& left) const {
  // Turns the overshoot in the parameter into a length by the derivative: 0.002 beyond, where the
  // derivative is 5, is 0.01 on the surface. It clamps the copies that Take holds, so the caller's
  // u and v stay as they were.
  const auto isNear = [this](double& at, double low, double high, const gp_Vec& way) {
    const double inside = std::clamp(at, low, high), beyond = std::abs(at - inside);
    at = inside;
    return beyond <= 1e-9 * (high - low) || beyond * way.Magnitude() <= _tolerance;
  };
  return isNear(u, _limits.uLow, _limits.uHigh, su) && isNear(v, _limits.vLow, _limits.vHigh, sv)
             ? std::optional(VEXFoot{t, u, v, std::abs(left * _along)})
             : std::nullopt;
}

std::vector<VEXFoot> Shadow::Find(double t, const VEXPierce& pierce) const {
  const auto turn = [](double at, double low, double period) {
    // Brings a parameter into the period that begins at low: with low 1 and period 6, -2 becomes
    // 4. Otherwise Take could refuse a hit that is merely counted a turn off.
    return period > 0 ? at - period * std::floor((at - low) / period) : at;
  };
  std::vector<VEXFoot> feet;
  constexpr double far = 1e7;
  for (const VEXPiercing& hit :
       pierce.Find({VEXFromKernel(_curve.Value(t)), VEXMathDirection(_along.X(), _along.Y(), _along.Z())}, -far, far)) {
    if (hit.touches)
      continue;
    gp_Pnt on;
    gp_Vec su, sv;
    const double u = turn(hit.u, _limits.uLow, _uPeriod), v = turn(hit.v, _limits.vLow, _vPeriod);
    _onto->D1(u, v, on, su, sv);
    if (const std::optional<VEXFoot> foot = Take(t, u, v, su, sv, gp_Vec(on, _curve.Value(t))))
      feet.push_back(*foot);
  }
  return feet;
}

// Newton's method for u and v, with the offset seen from above as what has to vanish. The offset
// along the direction is left free and becomes the distance of the foot.
std::optional<VEXFoot> Shadow::Follow(double t, const VEXFoot& next) const {
  const gp_Pnt point = _curve.Value(t);
  const double rounding = Rounding(point);
  double u = next.u, v = next.v;
  gp_Pnt on;
  gp_Vec su, sv;
  for (int step = 0; step < 20; ++step) {
    _onto->D1(u, v, on, su, sv);
    const gp_Vec left(on, point);
    const double a = su * _x, b = sv * _x, c = su * _y, d = sv * _y, determinant = a * d - b * c;
    // Measured against the lengths of the derivatives, so that the scale of the parameters doesn't
    // matter. Near a fold the steps would grow without bound.
    if (std::abs(determinant) < 1e-6 * su.Magnitude() * sv.Magnitude())
      return std::nullopt; // the surface is seen from its side
    const double leftX = left * _x, leftY = left * _y;
    const double du = (leftX * d - leftY * b) / determinant, dv = (leftY * a - leftX * c) / determinant;
    u += du, v += dv;
    if (std::abs(leftX) + std::abs(leftY) <= rounding ||
        std::abs(du) * su.Magnitude() + std::abs(dv) * sv.Magnitude() <= rounding)
      return Take(t, u, v, su, sv, left);
    // Up to the fourth step a place outside is brought back to the border and tried again. After
    // that the foot counts as gone.
    if (!Take(t, u, v, su, sv, left)) { // once more from the border, in case the step was too long
      if (step > 3)
        return std::nullopt;
      u = std::clamp(u, _limits.uLow, _limits.uHigh), v = std::clamp(v, _limits.vLow, _limits.vHigh);
    }
  }
  return std::nullopt;
}

/// Where the normal lies across the direction.
std::optional<VEXFoot> Shadow::FindFold(const VEXFoot& last) const {
  // Three unknowns, u, v and t, for three conditions: no offset along either axis of the view, and
  // a normal with no part along the direction. It starts at the last foot, which has to be near
  // the fold.
  double t = last.t, u = last.u, v = last.v;
  for (int step = 0; step < 10; ++step) {
    gp_Pnt on, point;
    gp_Vec su, sv, suu, svv, suv, way;
    _onto->D2(u, v, on, su, sv, suu, svv, suv);
    _curve.D1(t, point, way);
    const gp_Vec left(on, point);
    // The columns are the slopes by u, v and t. The last row holds those of the normal's part
    // along the direction, which doesn't depend on t, hence the 0.
    const gp_Mat slopes(su * _x, sv * _x, -(way * _x), su * _y, sv * _y, -(way * _y),
                        (suu.Crossed(sv) + su.Crossed(suv)) * _along, (suv.Crossed(sv) + su.Crossed(svv)) * _along, 0);
    const double size = su.Magnitude() * sv.Magnitude(), off = su.Crossed(sv) * _along;
    // Has to come before Inverted, which throws for a singular matrix.
    if (std::abs(slopes.Determinant()) < 1e-12 * size * size * way.Magnitude())
      return std::nullopt;
    const gp_XYZ change = slopes.Inverted() * gp_XYZ(left * _x, left * _y, -off);
    u += change.X(), v += change.Y(), t += change.Z();
    // Only u and v decide when to stop and are held to the limits. The t is returned as it was
    // solved, even if it lies beyond the last foot or the end of the curve.
    if (std::abs(change.X()) * su.Magnitude() + std::abs(change.Y()) * sv.Magnitude() <= 10 * Rounding(point))
      return Take(t, u, v, su, sv, left);
  }
  return std::nullopt;
}

} // namespace

std::vector<VEXProjectedCurve> VEXProjectAlong(const Handle(Adaptor3d_Curve) & curve, const VEXMathDirection& direction,
                                               const Handle(Geom_Surface) & surface, const VEXPierce& pierce,
                                               const Limits& limits, double tolerance) {
  return VEXGuard([&] {
    const Shadow shadow(*curve, VEXToKernel(direction), surface, limits, tolerance);
    VEXFootFinder finder;
    // Another sheet of the surface can begin above the curve at any step, so a fresh search is
    // wanted each time.
    finder.looksAround = [](std::size_t, const std::vector<VEXFoot>&) { return true; };
    finder.find = [&](double t) { return shadow.Find(t, pierce); };
    finder.follow = [&](double t, const VEXFoot& next) { return shadow.Follow(t, next); };
    finder.findFold = [&](const VEXFoot& last) { return shadow.FindFold(last); };
    finder.place = [&](double u, double v) { return shadow.Place(u, v); };
    finder.stray = [&](const VEXFoot& foot, double u, double v) { return shadow.Stray(foot, u, v); };
    finder.findShort = [&](const std::vector<double>& steps) {
      // The curve and the outlines must both go through See, as crossings only mean something in
      // the same plane.
      return MiddlesBetweenLines([&](double t) { return shadow.See(curve->Value(t)); }, steps,
                                 LinesOf([&](double u, double v) { return shadow.See(shadow.Place(u, v)); }, limits));
    };
    return VEXFollowFeet(curve, finder, limits, tolerance);
  });
}
