#include "VEXNearestOnSurface.h"

#include <TColStd_Array1OfReal.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

constexpr double modelSize = 1e6;

VEXNearestOnSurface::Limits LimitsOf(const Adaptor3d_Surface& surface) {
  const auto bound = [](double t) { return std::clamp(t, -modelSize, modelSize); };
  return {bound(surface.FirstUParameter()), bound(surface.LastUParameter()), bound(surface.FirstVParameter()),
          bound(surface.LastVParameter())};
}

/// The bounds of this sort of interval between low and high, both included.
std::vector<double> Bounds(const TColStd_Array1OfReal& all, double low, double high) {
  std::vector<double> bounds = {low};
  for (const double t : all)
    if (t > low + 1e-12 * (high - low) && t < high - 1e-12 * (high - low))
      bounds.push_back(t);
  bounds.push_back(high);
  return bounds;
}

std::vector<double> UBounds(const Adaptor3d_Surface& surface, GeomAbs_Shape sort, double low, double high) {
  TColStd_Array1OfReal bounds(1, surface.NbUIntervals(sort) + 1);
  surface.UIntervals(bounds, sort);
  return Bounds(bounds, low, high);
}

std::vector<double> VBounds(const Adaptor3d_Surface& surface, GeomAbs_Shape sort, double low, double high) {
  TColStd_Array1OfReal bounds(1, surface.NbVIntervals(sort) + 1);
  surface.VIntervals(bounds, sort);
  return Bounds(bounds, low, high);
}

/// Sample parameters: every piece divided evenly, so that there are at least `least` of them.
std::vector<double> Spread(const std::vector<double>& bounds, int least) {
  const int pieces = static_cast<int>(bounds.size()) - 1, parts = std::max(1, (least + pieces - 1) / pieces);
  std::vector<double> spread;
  for (int i = 0; i < pieces; ++i)
    for (int k = 0; k < parts; ++k)
      spread.push_back(bounds[i] + (bounds[i + 1] - bounds[i]) * k / parts);
  spread.push_back(bounds.back());
  return spread;
}

int LeastSamples(GeomAbs_SurfaceType type) {
  return type == GeomAbs_Plane ? 2 : type == GeomAbs_BSplineSurface || type == GeomAbs_BezierSurface ? 40 : 24;
}

} // namespace

VEXNearestOnSurface::VEXNearestOnSurface(const Handle(Adaptor3d_Surface) & surface)
    : _surface(surface), _limits(LimitsOf(*surface)) {
  const Limits& limits = _limits;
  _uBreaks = UBounds(*surface, GeomAbs_C1, limits.uLow, limits.uHigh);
  _vBreaks = VBounds(*surface, GeomAbs_C1, limits.vLow, limits.vHigh);
  const int least = LeastSamples(surface->GetType());
  _us = Spread(UBounds(*surface, GeomAbs_CN, limits.uLow, limits.uHigh), least);
  _vs = Spread(VBounds(*surface, GeomAbs_CN, limits.vLow, limits.vHigh), least);
  _samples.reserve(_us.size() * _vs.size());
  for (const double u : _us)
    for (const double v : _vs)
      _samples.push_back(VEXFromKernel(surface->Value(u, v)));
  const std::size_t nv = _vs.size(), lastRow = (_us.size() - 1) * nv;
  _uClosed = _vClosed = true;
  for (std::size_t j = 0; j < nv; ++j)
    _uClosed &= _samples[j].DistanceTo(_samples[lastRow + j]) < 1e-7;
  for (std::size_t i = 0; i < _us.size(); ++i)
    _vClosed &= _samples[i * nv].DistanceTo(_samples[i * nv + nv - 1]) < 1e-7;
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::Descend(const VEXMathPoint& to, double u, double v,
                                                         const Limits& patch) const {
  const gp_Pnt target = VEXToKernel(to);
  const double uInside = 1e-10 * (patch.uHigh - patch.uLow), vInside = 1e-10 * (patch.vHigh - patch.vLow);
  gp_Pnt p;
  gp_Vec su, sv, suu, svv, suv;
  u = std::clamp(u, patch.uLow, patch.uHigh);
  v = std::clamp(v, patch.vLow, patch.vHigh);
  double value = _surface->Value(u, v).SquareDistance(target);
  for (int step = 0; step < 50; ++step) {
    _surface->D2(std::clamp(u, patch.uLow + uInside, patch.uHigh - uInside),
                 std::clamp(v, patch.vLow + vInside, patch.vHigh - vInside), p, su, sv, suu, svv, suv);
    const gp_Vec from(target, p);
    const double gu = from * su, gv = from * sv;
    // A value on a bound stays there while the slope pushes outwards.
    const bool uHeld = (u <= patch.uLow && gu >= 0) || (u >= patch.uHigh && gu <= 0);
    const bool vHeld = (v <= patch.vLow && gv >= 0) || (v >= patch.vHigh && gv <= 0);
    const double e = su.SquareMagnitude(), f = su * sv, g = sv.SquareMagnitude();
    double a = e + from * suu, b = f + from * suv, c = g + from * svv;
    double du = 0, dv = 0;
    if (uHeld && vHeld)
      break;
    if (!uHeld && !vHeld && (a <= 1e-3 * e || c <= 1e-3 * g || a * c - b * b <= 1e-4 * e * g))
      a = e, b = f, c = g; // not convex here: the safe step
    if (uHeld)
      dv = c > 1e-3 * g ? -gv / c : g > 1e-30 ? -gv / g : 0;
    else if (vHeld)
      du = a > 1e-3 * e ? -gu / a : e > 1e-30 ? -gu / e : 0;
    else if (const double determinant = a * c - b * b; determinant > 1e-14 * a * c) {
      du = (b * gv - c * gu) / determinant;
      dv = (b * gu - a * gv) / determinant;
      // A step that leaves over a bound on which it stands slides along it.
      if ((u <= patch.uLow && du < 0) || (u >= patch.uHigh && du > 0))
        du = 0, dv = -gv / c;
      else if ((v <= patch.vLow && dv < 0) || (v >= patch.vHigh && dv > 0))
        dv = 0, du = -gu / a;
    } else { // a degenerate point: along what is left
      du = a > 1e-30 ? -gu / a : 0;
      dv = c > 1e-30 && !(a > c) ? -gv / c : 0;
    }
    double nextU = 0, nextV = 0, reached = 0;
    for (int half = 0; half < 30; ++half, du /= 2, dv /= 2) {
      nextU = std::clamp(u + du, patch.uLow, patch.uHigh);
      nextV = std::clamp(v + dv, patch.vLow, patch.vHigh);
      reached = _surface->Value(nextU, nextV).SquareDistance(target);
      if (reached <= value)
        break;
    }
    if (reached > value)
      break;
    const bool still = std::abs(nextU - u) <= 1e-12 * (patch.uHigh - patch.uLow) &&
                       std::abs(nextV - v) <= 1e-12 * (patch.vHigh - patch.vLow);
    u = nextU;
    v = nextV;
    value = reached;
    if (still)
      break;
  }
  return {u, v, VEXFromKernel(_surface->Value(u, v)), std::sqrt(value)};
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::DescendAcross(const VEXMathPoint& to, double u, double v,
                                                               const Limits& within) const {
  if (_uBreaks.size() == 2 && _vBreaks.size() == 2)
    return Descend(to, u, v, within);
  // Patch by patch over the lines where the surface is not smooth, as long as the way leads down.
  Answer best;
  for (int crossing = 0; crossing < 20; ++crossing) {
    const Answer before = best;
    for (std::size_t i = 0; i + 1 < _uBreaks.size(); ++i)
      for (std::size_t j = 0; j + 1 < _vBreaks.size(); ++j)
        if (const Limits patch = {std::max(_uBreaks[i], within.uLow), std::min(_uBreaks[i + 1], within.uHigh),
                                  std::max(_vBreaks[j], within.vLow), std::min(_vBreaks[j + 1], within.vHigh)};
            u >= patch.uLow && u <= patch.uHigh && v >= patch.vLow && v <= patch.vHigh) {
          const Answer here = Descend(to, u, v, patch);
          if (best.distance < 0 || here.distance < best.distance)
            best = here;
        }
    if (before.distance >= 0 && best.distance >= before.distance)
      break;
    u = best.u;
    v = best.v;
  }
  return best;
}

std::vector<VEXNearestOnSurface::Answer> VEXNearestOnSurface::LocalAnswers(const VEXMathPoint& to, std::size_t most,
                                                                           const Limits* within) const {
  const Limits& part = within ? *within : _limits;
  const int nv = static_cast<int>(_vs.size());
  const auto range = [](const std::vector<double>& at, double low, double high) {
    return std::pair(static_cast<int>(std::lower_bound(at.begin(), at.end(), low) - at.begin()),
                     static_cast<int>(std::upper_bound(at.begin(), at.end(), high) - at.begin()));
  };
  const auto [i0, i1] = range(_us, part.uLow, part.uHigh);
  const auto [j0, j1] = range(_vs, part.vLow, part.vHigh);
  static thread_local std::vector<double> squares;
  squares.resize(_samples.size());
  for (int i = i0; i < i1; ++i)
    for (int k = i * nv + j0; k < i * nv + j1; ++k)
      squares[static_cast<std::size_t>(k)] = _samples[static_cast<std::size_t>(k)].SquareDistanceTo(to);

  // A sample that no neighbour undercuts; on a closed surface those over the seam are neighbours.
  const bool uWraps = _uClosed && !within, vWraps = _vClosed && !within;
  const auto next = [](int k, int low, int high, bool wraps) {
    return k >= low && k < high ? k : wraps ? (k < low ? high - 2 : low + 1) : std::clamp(k, low, high - 1);
  };
  const auto at = [&](int i, int j) {
    return squares[static_cast<std::size_t>(next(i, i0, i1, uWraps)) * nv +
                   static_cast<std::size_t>(next(j, j0, j1, vWraps))];
  };
  struct Start {
    double square, u, v;
  };
  std::vector<Start> starts;
  for (int i = i0; i < i1; ++i)
    for (int j = j0; j < j1; ++j) {
      const double here = squares[static_cast<std::size_t>(i) * nv + j];
      if (here <= at(i - 1, j) && here <= at(i + 1, j) && here <= at(i, j - 1) && here <= at(i, j + 1))
        starts.push_back({here, _us[static_cast<std::size_t>(i)], _vs[static_cast<std::size_t>(j)]});
    }
  std::sort(starts.begin(), starts.end(), [](const Start& a, const Start& b) { return a.square < b.square; });
  if (starts.size() > most)
    starts.resize(most);
  if (within && (i1 - i0 < 4 || j1 - j0 < 4)) // a part between the samples
    for (const double a : {0.0, 0.5, 1.0})
      for (const double b : {0.0, 0.5, 1.0})
        starts.push_back({0, part.uLow + a * (part.uHigh - part.uLow), part.vLow + b * (part.vHigh - part.vLow)});
  std::vector<Answer> answers;
  for (const Start& start : starts)
    answers.push_back(DescendAcross(to, start.u, start.v, part));
  std::stable_sort(answers.begin(), answers.end(),
                   [](const Answer& a, const Answer& b) { return a.distance < b.distance; });
  return answers;
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::Find(const VEXMathPoint& to, const Limits* within) const {
  return LocalAnswers(to, 8, within).front();
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::FindFrom(const VEXMathPoint& to, double u, double v,
                                                          const Limits* within) const {
  const Limits& part = within ? *within : _limits;
  return DescendAcross(to, std::clamp(u, part.uLow, part.uHigh), std::clamp(v, part.vLow, part.vHigh), part);
}

bool VEXNearestOnSurface::IsFoot(const VEXMathPoint& to, const Answer& answer, double tolerance) const {
  if (answer.distance <= tolerance)
    return true;
  gp_Pnt p;
  gp_Vec su, sv;
  _surface->D1(answer.u, answer.v, p, su, sv);
  const VEXMathVector away = (to - answer.point) / answer.distance;
  const auto across = [&](const VEXMathVector& along) {
    return along.Norm() < 1e-12 || std::abs(along * away) <= 1e-6 * along.Norm();
  };
  return across(VEXFromKernel(su)) && across(VEXFromKernel(sv));
}

std::vector<VEXNearestOnSurface::Answer> VEXNearestOnSurface::FindFeet(const VEXMathPoint& to, double tolerance,
                                                                       const Limits* within) const {
  std::vector<Answer> feet;
  for (const Answer& answer : LocalAnswers(to, 32, within)) {
    const bool known = std::any_of(feet.begin(), feet.end(), [&](const Answer& foot) {
      return foot.point.DistanceTo(answer.point) <= 1e-7 + 1e-9 * answer.distance;
    });
    if (!known && IsFoot(to, answer, tolerance))
      feet.push_back(answer);
  }
  return feet;
}
