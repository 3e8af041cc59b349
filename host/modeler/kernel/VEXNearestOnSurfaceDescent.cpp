#include "VEXNearestOnSurface.h"

#include <gp_Vec2d.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

/// The step to the lowest place near a point, from the slopes, the curvatures a, b, c and the first form e, f, g. Where
/// the ground does not rise it leads down as if it did.
gp_Vec2d StepDown(double gu, double gv, double a, double b, double c, double e, double g) {
  const double su = std::sqrt(e), sv = std::sqrt(g);
  const double xx = a / e, xy = b / (su * sv), yy = c / g, gx = gu / su, gy = gv / sv;
  const double mean = (xx + yy) / 2, radius = std::hypot((xx - yy) / 2, xy);
  constexpr double flat = 1e-5;
  if (mean - radius > flat) {
    const double determinant = xx * yy - xy * xy;
    return {(xy * gy - yy * gx) / determinant / su, (xy * gx - xx * gy) / determinant / sv};
  }
  const double angle = std::atan2(xy, (xx - yy) / 2) / 2, cosine = std::cos(angle), sine = std::sin(angle);
  const double most = (gx * cosine + gy * sine) / std::max(std::abs(mean + radius), flat);
  const double least = (gy * cosine - gx * sine) / std::max(std::abs(mean - radius), flat);
  return {-(most * cosine - least * sine) / su, -(most * sine + least * cosine) / sv};
}

double StepDown(double slope, double curvature, double square) { // along one parameter
  return square > 1e-30 ? -slope / std::max(std::abs(curvature), 1e-5 * square) : 0;
}

/// From a place of a smooth patch to the lowest one near it, seen from a point.
class SurfaceDescent {
public:
  SurfaceDescent(const Adaptor3d_Surface& surface, const VEXNearestOnSurface::Limits& patch, const gp_Pnt& target)
      : _surface(surface), _patch(patch), _target(target), _far(target.XYZ().Modulus()) {}

  void Begin(double u, double v) { _square = Measure(_u = ToU(u), _v = ToV(v)); }
  bool GoOn(); // false: it has arrived
  VEXNearestOnSurface::Answer Get() const { return {_u, _v, VEXFromKernel(_at), std::sqrt(_square)}; }

private:
  struct Step {
    double u, v;
    double steepU, steepV; // when that one doesn't lead down
    bool leadsDown, isLast;
  };
  double ToU(double u) const { return std::clamp(u, _patch.uLow, _patch.uHigh); }
  double ToV(double v) const { return std::clamp(v, _patch.vLow, _patch.vHigh); }
  double Measure(double u, double v);
  Step FindStep() const;
  bool Take(double byU, double byV);

  const Adaptor3d_Surface& _surface;
  const VEXNearestOnSurface::Limits& _patch;
  const gp_Pnt _target;
  const double _far; // from the origin
  double _u = 0, _v = 0, _square = 0;
  gp_Pnt _at;
  gp_Vec _su, _sv, _suu, _svv, _suv;
};

/// Derivatives are taken from inside the patch, where they are its own.
double SurfaceDescent::Measure(double u, double v) {
  const double uInside = 1e-10 * (_patch.uHigh - _patch.uLow), vInside = 1e-10 * (_patch.vHigh - _patch.vLow);
  const double innerU = std::clamp(u, _patch.uLow + uInside, _patch.uHigh - uInside),
               innerV = std::clamp(v, _patch.vLow + vInside, _patch.vHigh - vInside);
  _surface.D2(innerU, innerV, _at, _su, _sv, _suu, _svv, _suv);
  if (innerU != u || innerV != v) // where the surface runs fast, the place itself is elsewhere
    _at = _surface.Value(u, v);
  return _at.SquareDistance(_target);
}

SurfaceDescent::Step SurfaceDescent::FindStep() const {
  const gp_Vec from(_target, _at);
  const double gu = from * _su, gv = from * _sv;
  // A value on a bound stays there while the slope pushes outwards.
  const bool uHeld = (_u <= _patch.uLow && gu >= 0) || (_u >= _patch.uHigh && gu <= 0);
  const bool vHeld = (_v <= _patch.vLow && gv >= 0) || (_v >= _patch.vHigh && gv <= 0);
  const double e = _su.SquareMagnitude(), f = _su * _sv, g = _sv.SquareMagnitude();
  const double a = e + from * _suu, b = f + from * _suv, c = g + from * _svv;
  double du = uHeld ? 0 : StepDown(gu, a, e), dv = vHeld ? 0 : StepDown(gv, c, g);
  if (!uHeld && !vHeld) {
    if (e > 1e-20 * g && g > 1e-20 * e) {
      const gp_Vec2d down = StepDown(gu, gv, a, b, c, e, g);
      du = down.X(), dv = down.Y();
    } else { // a degenerate point: along what is left
      (e > g ? dv : du) = 0;
    }
    // A step over a bound ends there, and the other parameter takes the best place on it.
    const double toU = ToU(_u + du) - _u, toV = ToV(_v + dv) - _v;
    if (toU != du && toV == dv)
      du = toU, dv = StepDown(gv + b * du, c, g);
    else if (toV != dv && toU == du)
      dv = toV, du = StepDown(gu + b * dv, a, e);
  }
  // Distances no longer tell whether so short a step leads down, and another one would be none.
  constexpr double shortest = 1e-6, rounding = 1e-15;
  const double down = -gu * du - gv * dv, distance = std::sqrt(_square);
  const bool isLast = e * du * du + 2 * f * du * dv + g * dv * dv <= shortest * shortest ||
                      (down >= 0 && down <= rounding * distance * (distance + _far));
  return {du, dv, uHeld || e < 1e-30 ? 0 : -gu / e, vHeld || g < 1e-30 ? 0 : -gv / g, down > 0, isLast};
}

/// As far as a step leads down; false: nowhere.
bool SurfaceDescent::Take(double byU, double byV) {
  for (int half = 0; half < 30; ++half, byU /= 2, byV /= 2) {
    const double u = ToU(_u + byU), v = ToV(_v + byV);
    if (half > 0 && _surface.Value(u, v).SquareDistance(_target) > _square)
      continue;
    if (const double square = Measure(u, v); square <= _square) {
      _u = u, _v = v, _square = square;
      return true;
    }
  }
  return false;
}

bool SurfaceDescent::GoOn() {
  const Step step = FindStep();
  const double u = _u, v = _v;
  if (step.isLast)
    _u = ToU(u + step.u), _v = ToV(v + step.v);
  else if ((step.leadsDown && Take(step.u, step.v)) || Take(step.steepU, step.steepV))
    return std::abs(_u - u) > 1e-12 * (_patch.uHigh - _patch.uLow) ||
           std::abs(_v - v) > 1e-12 * (_patch.vHigh - _patch.vLow);
  _at = _surface.Value(_u, _v);
  _square = _at.SquareDistance(_target);
  return false;
}

} // namespace

VEXNearestOnSurface::Answer VEXNearestOnSurface::Descend(const VEXMathPoint& to, double u, double v,
                                                         const Limits& patch) const {
  SurfaceDescent descent(*_surface, patch, VEXToKernel(to));
  descent.Begin(u, v);
  for (int step = 0; step < 50 && descent.GoOn(); ++step)
    ;
  return descent.Get();
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::DescendAcross(const VEXMathPoint& to, double u, double v,
                                                               const Limits& within) const {
  const bool uWraps = _uClosed && within.uLow <= _limits.uLow && within.uHigh >= _limits.uHigh;
  const bool vWraps = _vClosed && within.vLow <= _limits.vLow && within.vHigh >= _limits.vHigh;
  if (_uBreaks.size() == 2 && _vBreaks.size() == 2 && !uWraps && !vWraps)
    return Descend(to, u, v, within);
  Answer best;
  // The way may end a rounding error before a line where it has to go on.
  const double nearU = 1e-9 * (within.uHigh - within.uLow), nearV = 1e-9 * (within.vHigh - within.vLow);
  const auto isIn = [](double t, double low, double high, double near) {
    return low <= high && t >= low - near && t <= high + near;
  };
  const auto descendFrom = [&](double fromU, double fromV) {
    for (std::size_t i = 0; i + 1 < _uBreaks.size(); ++i)
      for (std::size_t j = 0; j + 1 < _vBreaks.size(); ++j)
        if (const Limits patch = {std::max(_uBreaks[i], within.uLow), std::min(_uBreaks[i + 1], within.uHigh),
                                  std::max(_vBreaks[j], within.vLow), std::min(_vBreaks[j + 1], within.vHigh)};
            isIn(fromU, patch.uLow, patch.uHigh, nearU) && isIn(fromV, patch.vLow, patch.vHigh, nearV)) {
          const Answer here = Descend(to, fromU, fromV, patch);
          if (best.distance < 0 || here.distance < best.distance)
            best = here;
        }
  };
  const auto sides = [](double t, double low, double high, bool wraps, double near) { // a seam is at both ends
    return wraps && (t <= low + near || t >= high - near) ? std::vector{low, high} : std::vector{t};
  };
  // Patch by patch over the seams and the lines where the surface is not smooth, as long as the way leads down.
  for (int crossing = 0; crossing < 20; ++crossing) {
    const Answer before = best;
    for (const double fromU : sides(u, within.uLow, within.uHigh, uWraps, nearU))
      for (const double fromV : sides(v, within.vLow, within.vHigh, vWraps, nearV))
        descendFrom(fromU, fromV);
    if (before.distance >= 0 && best.distance >= before.distance)
      break;
    u = best.u;
    v = best.v;
  }
  return best;
}
