#include "VEXNearestOnSurface.h"

#include <ElSLib.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <TColStd_Array1OfReal.hxx>

#include <algorithm>
#include <limits>

#include "VEXKernelGuard.h"
#include "VEXSurfaceGrid.h"
#include "VEXTriangleFoot.h"

namespace {

VEXNearestOnSurface::Limits LimitsOf(const Adaptor3d_Surface& surface) {
  return {surface.FirstUParameter(), surface.LastUParameter(), surface.FirstVParameter(), surface.LastVParameter()};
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

VEXMathGridOfPoints PointsOf(const Handle(Adaptor3d_Surface) & surface, const std::vector<double>& us,
                             const std::vector<double>& vs) {
  VEXMathGridOfPoints points;
  if (const auto known = Handle(GeomAdaptor_Surface)::DownCast(surface)) {
    VEXEvalGrid(known->Surface(), us, vs, &points, nullptr);
    return points;
  }
  points.Resize(static_cast<int>(us.size()), static_cast<int>(vs.size()));
  VEXMathPoint* next = points.GetPointArray();
  for (const double u : us)
    for (const double v : vs)
      *next++ = VEXFromKernel(surface->Value(u, v));
  return points;
}

constexpr int lines = 7; // across, by which a direction is measured

std::vector<double> Across(double low, double high) {
  std::vector<double> params;
  for (int line = 0; line < lines; ++line)
    params.push_back(low + (high - low) * line / (lines - 1));
  return params;
}

/// Sample parameters: every smooth piece divided evenly so that there are at least `least` of them, and further where
/// the surface stretches. The points at some parameters along the lines across are asked for at once.
template <class Points> std::vector<double> Spread(const std::vector<double>& bounds, int least, Points pointsAt) {
  const int pieces = static_cast<int>(bounds.size()) - 1, parts = std::max(1, (least + pieces - 1) / pieces);
  std::vector<double> even;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i)
    for (int k = 0; k < parts; ++k)
      even.push_back(bounds[i] + (bounds[i + 1] - bounds[i]) * k / parts);
  even.push_back(bounds.back());

  const auto points = pointsAt(even);
  std::vector<double> lengths(even.size() - 1);
  double longest = 0;
  for (int line = 0; line < lines; ++line) {
    double all = 0;
    for (std::size_t i = 0; i < lengths.size(); ++i) {
      const double length = points(i, line).DistanceTo(points(i + 1, line));
      lengths[i] = std::max(lengths[i], length);
      all += length;
    }
    longest = std::max(longest, all);
  }
  std::vector<double> spread;
  for (std::size_t i = 0; i < lengths.size(); ++i) {
    const int more = longest > 0 ? std::clamp(static_cast<int>(lengths[i] * least / longest), 1, 50) : 1;
    for (int k = 0; k < more; ++k)
      spread.push_back(even[i] + (even[i + 1] - even[i]) * k / more);
  }
  spread.push_back(even.back());
  return spread;
}

int LeastSamples(GeomAbs_SurfaceType type) { return type == GeomAbs_Plane ? 2 : type <= GeomAbs_Torus ? 24 : 40; }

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

/// The feet of a point on either side of the axis, since near the tip no sample tells where they are; none on others.
std::vector<std::pair<double, double>> PlacesOnCone(const Adaptor3d_Surface& surface, const VEXMathPoint& to) {
  if (surface.GetType() != GeomAbs_Cone)
    return {};
  const gp_Cone cone = surface.Cone();
  double u, v;
  ElSLib::Parameters(cone, VEXToKernel(to), u, v);
  const double beyond = u < VEXPI ? u + VEXPI : u - VEXPI;
  const gp_Pnt base = ElSLib::Value(beyond, 0, cone);
  return {{u, v}, {beyond, gp_Vec(base, VEXToKernel(to)) * gp_Vec(base, ElSLib::Value(beyond, 1, cone))}};
}

constexpr std::size_t few = 8; // places from which the nearest one is searched

double StepDown(double slope, double curvature, double square) { // along one parameter
  return square > 1e-30 ? -slope / std::max(std::abs(curvature), 1e-5 * square) : 0;
}

} // namespace

VEXNearestOnSurface::VEXNearestOnSurface(const Handle(Adaptor3d_Surface) & surface)
    : _surface(surface), _limits(LimitsOf(*surface)) {
  const Limits& limits = _limits;
  _uBreaks = UBounds(*surface, GeomAbs_C1, limits.uLow, limits.uHigh);
  _vBreaks = VBounds(*surface, GeomAbs_C1, limits.vLow, limits.vHigh);
  const int least = LeastSamples(surface->GetType());
  _us = Spread(UBounds(*surface, GeomAbs_CN, limits.uLow, limits.uHigh), least, [&](const std::vector<double>& us) {
    return [points = PointsOf(surface, us, Across(limits.vLow, limits.vHigh))](std::size_t i, int line) {
      return points(static_cast<int>(i), line);
    };
  });
  _vs = Spread(VBounds(*surface, GeomAbs_CN, limits.vLow, limits.vHigh), least, [&](const std::vector<double>& vs) {
    return [points = PointsOf(surface, Across(limits.uLow, limits.uHigh), vs)](std::size_t j, int line) {
      return points(line, static_cast<int>(j));
    };
  });
  const VEXMathGridOfPoints samples = PointsOf(surface, _us, _vs);
  _samples = std::make_shared<const std::vector<VEXMathPoint>>(samples.GetPointArray(),
                                                               samples.GetPointArray() + _us.size() * _vs.size());
  const std::size_t nv = _vs.size(), lastRow = (_us.size() - 1) * nv;
  _uClosed = _vClosed = true;
  for (std::size_t j = 0; j < nv; ++j)
    _uClosed &= (*_samples)[j].DistanceTo((*_samples)[lastRow + j]) < 1e-7;
  for (std::size_t i = 0; i < _us.size(); ++i)
    _vClosed &= (*_samples)[i * nv].DistanceTo((*_samples)[i * nv + nv - 1]) < 1e-7;
  MakeCells();
  MakeTiles();
}

/// How far the surface may stray is told by how much the samples bend next to a cell.
void VEXNearestOnSurface::MakeCells() {
  const std::size_t nu = _us.size(), nv = _vs.size();
  const std::vector<VEXMathPoint>& samples = *_samples;
  const auto bend = [&](std::size_t k, std::size_t step) {
    return ((samples[k - step] - samples[k]) + (samples[k + step] - samples[k])).Norm();
  };
  std::vector<double> bendU(samples.size()), bendV(samples.size()); // at each sample; none on a border
  for (std::size_t i = 0; i < nu; ++i)
    for (std::size_t j = 0; j < nv; ++j) {
      const std::size_t k = i * nv + j;
      if (i > 0 && i + 1 < nu)
        bendU[k] = bend(k, nv);
      if (j > 0 && j + 1 < nv)
        bendV[k] = bend(k, 1);
    }
  const auto cells = std::make_shared<std::vector<Cell>>();
  cells->reserve((nu - 1) * (nv - 1));
  for (std::size_t i = 0; i + 1 < nu; ++i)
    for (std::size_t j = 0; j + 1 < nv; ++j) {
      const std::size_t k = i * nv + j;
      const auto most = [k, nv](const std::vector<double>& bends) {
        return std::max(std::max(bends[k], bends[k + nv]), std::max(bends[k + 1], bends[k + nv + 1]));
      };
      const VEXMathPoint &first = samples[k], &u = samples[k + nv], &v = samples[k + 1], &last = samples[k + nv + 1];
      const double stray = (most(bendU) + most(bendV)) / 8 + ((u - first) + (v - last)).Norm() / 4;
      const VEXMathPoint centre = CentreOfCell(i, j);
      const double size = std::sqrt( // the last sample lies as far as the first
          std::max({centre.SquareDistanceTo(first), centre.SquareDistanceTo(u), centre.SquareDistanceTo(v)}));
      cells->push_back({size + stray, stray});
    }
  _cells = cells;
}

void VEXNearestOnSurface::MakeTiles() {
  constexpr int tile = 8, block = 8 * tile;
  const int nu = static_cast<int>(_us.size()) - 1, nv = static_cast<int>(_vs.size()) - 1; // of cells
  for (int i0 = 0; i0 < nu; i0 += block)
    for (int j0 = 0; j0 < nv; j0 += block) {
      Block all{_tiles.size(), 0, {}, 0};
      for (int i = i0; i < std::min(i0 + block, nu); i += tile)
        for (int j = j0; j < std::min(j0 + block, nv); j += tile)
          _tiles.push_back(MakeTile(i, std::min(i + tile, nu), j, std::min(j + tile, nv)));
      all.last = _tiles.size();
      all.centre = _tiles[(all.first + all.last) / 2].centre;
      for (std::size_t k = all.first; k < all.last; ++k)
        all.radius = std::max(all.radius, all.centre.DistanceTo(_tiles[k].centre) + _tiles[k].radius);
      _blocks.push_back(all);
    }
}

VEXNearestOnSurface::Tile VEXNearestOnSurface::MakeTile(int i0, int i1, int j0, int j1) const {
  const std::size_t nv = _vs.size();
  Tile tile{i0, i1, j0, j1, (*_samples)[static_cast<std::size_t>((i0 + i1) / 2) * nv + (j0 + j1) / 2], 0};
  for (std::size_t i = i0; i < static_cast<std::size_t>(i1); ++i)
    for (std::size_t j = j0; j < static_cast<std::size_t>(j1); ++j)
      tile.radius =
          std::max(tile.radius, tile.centre.DistanceTo(CentreOfCell(i, j)) + (*_cells)[i * (nv - 1) + j].reach);
  return tile;
}

VEXNearestOnSurface::CellFoot VEXNearestOnSurface::FindCellFoot(const VEXMathPoint& to, int i, int j) const {
  const std::size_t nv = _vs.size(), u = static_cast<std::size_t>(i), v = static_cast<std::size_t>(j);
  const VEXMathPoint* first = &(*_samples)[u * nv + v];
  const VEXTriangleFoot low = VEXFindTriangleFoot(to, first[0], first[nv], first[nv + 1]),
                        high = VEXFindTriangleFoot(to, first[0], first[1], first[nv + 1]);
  const bool isLow = low.square <= high.square;
  const double alongU = isLow ? low.second + low.third : high.third,
               alongV = isLow ? low.third : high.second + high.third;
  return {i,
          j,
          _us[u] + alongU * (_us[u + 1] - _us[u]),
          _vs[v] + alongV * (_vs[v + 1] - _vs[v]),
          std::sqrt(std::min(low.square, high.square)),
          (*_cells)[u * (nv - 1) + v].stray};
}

/// Those beside which none is nearer; of equal ones the first.
std::vector<VEXNearestOnSurface::CellFoot> VEXNearestOnSurface::KeepLowest(const std::vector<CellFoot>& feet) const {
  constexpr double far = std::numeric_limits<double>::infinity();
  static thread_local std::vector<double> distances; // far between two calls
  if (distances.size() < _cells->size())
    distances.resize(_cells->size(), far);
  const int nu = static_cast<int>(_us.size()) - 1, nv = static_cast<int>(_vs.size()) - 1;
  const auto next = [](int k, int n, bool isClosed) {
    return k >= 0 && k < n ? k : isClosed ? (k + n) % n : std::clamp(k, 0, n - 1);
  };
  const auto indexOf = [nv](int i, int j) { return static_cast<std::size_t>(i) * nv + static_cast<std::size_t>(j); };
  for (const CellFoot& foot : feet)
    distances[indexOf(foot.i, foot.j)] = foot.distance;
  std::vector<CellFoot> lowest;
  for (const CellFoot& foot : feet) {
    const std::size_t own = indexOf(foot.i, foot.j);
    bool isLow = true;
    for (int i = foot.i - 1; i <= foot.i + 1; ++i)
      for (int j = foot.j - 1; j <= foot.j + 1; ++j) {
        const std::size_t other = indexOf(next(i, nu, _uClosed), next(j, nv, _vClosed));
        isLow &= distances[other] > foot.distance || (distances[other] == foot.distance && other >= own);
      }
    if (isLow)
      lowest.push_back(foot);
  }
  for (const CellFoot& foot : feet)
    distances[indexOf(foot.i, foot.j)] = far;
  return lowest;
}

/// Those that may come within a reach, which may shrink on the way.
template <class Visit>
void VEXNearestOnSurface::VisitCells(const VEXMathPoint& to, const double& reach, const Visit& visit) const {
  const std::size_t nv = _vs.size();
  const auto isBeyond = [&](const auto& ball) {
    const double far = reach + ball.radius;
    return ball.centre.SquareDistanceTo(to) > far * far;
  };
  const auto visitTile = [&](const Tile& tile) {
    for (int i = tile.i0; i < tile.i1; ++i)
      for (int j = tile.j0; j < tile.j1; ++j) {
        const std::size_t row = static_cast<std::size_t>(i), column = static_cast<std::size_t>(j);
        const double far = reach + (*_cells)[row * (nv - 1) + column].reach;
        if (CentreOfCell(row, column).SquareDistanceTo(to) <= far * far)
          visit(i, j);
      }
  };
  for (const Block& block : _blocks)
    if (!isBeyond(block))
      for (std::size_t k = block.first; k < block.last; ++k)
        if (!isBeyond(_tiles[k]))
          visitTile(_tiles[k]);
}

/// The cells that may hold the nearest place and beside which none is nearer, then the nearest of all.
std::vector<VEXNearestOnSurface::CellFoot> VEXNearestOnSurface::FindNearestCells(const VEXMathPoint& to,
                                                                                 const Limits& part) const {
  const auto isIn = [&](int i, int j) {
    const std::size_t u = static_cast<std::size_t>(i), v = static_cast<std::size_t>(j);
    return _us[u] >= part.uLow && _us[u + 1] <= part.uHigh && _vs[v] >= part.vLow && _vs[v + 1] <= part.vHigh;
  };
  double reach = std::numeric_limits<double>::infinity();
  for (const Tile& tile : _tiles)
    if (isIn((tile.i0 + tile.i1) / 2, (tile.j0 + tile.j1) / 2))
      reach = std::min(reach, tile.centre.SquareDistanceTo(to));
  reach = std::sqrt(reach);
  std::vector<CellFoot> feet;
  VisitCells(to, reach, [&](int i, int j) {
    CellFoot foot = FindCellFoot(to, i, j);
    if (isIn(i, j)) {
      reach = std::min(reach, foot.distance + foot.stray);
    } else {
      foot.u = std::clamp(foot.u, part.uLow, part.uHigh), foot.v = std::clamp(foot.v, part.vLow, part.vHigh);
      const std::size_t u = static_cast<std::size_t>(i), v = static_cast<std::size_t>(j);
      if (foot.u < _us[u] || foot.u > _us[u + 1] || foot.v < _vs[v] || foot.v > _vs[v + 1])
        return;
    }
    if (foot.distance - foot.stray <= reach)
      feet.push_back(foot);
  });
  std::erase_if(feet, [&](const CellFoot& foot) { return foot.distance - foot.stray > reach; });
  const auto sortNearest = [](std::vector<CellFoot>& some) {
    const auto end = some.begin() + static_cast<std::ptrdiff_t>(std::min(few, some.size()));
    std::partial_sort(some.begin(), end, some.end(),
                      [](const CellFoot& a, const CellFoot& b) { return a.distance < b.distance; });
    some.erase(end, some.end());
  };
  std::vector<CellFoot> lowest = KeepLowest(feet);
  sortNearest(lowest);
  sortNearest(feet);
  for (CellFoot& foot : feet) { // beyond a sharp bend lies another way down
    foot.stray *= 0.25;
    lowest.push_back(foot);
  }
  return lowest;
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::FindNearest(const VEXMathPoint& to, const Limits& part) const {
  Answer nearest;
  const auto searchFrom = [&](double u, double v) {
    const Answer answer = DescendAcross(to, u, v, part);
    if (nearest.distance < 0 || answer.distance < nearest.distance)
      nearest = answer;
  };
  for (const auto& [u, v] : PlacesOnCone(*_surface, to))
    if (u >= part.uLow && u <= part.uHigh && v >= part.vLow && v <= part.vHigh)
      searchFrom(u, v);
  for (const CellFoot& foot : FindNearestCells(to, part))
    if (nearest.distance < 0 || foot.distance - foot.stray < nearest.distance)
      searchFrom(foot.u, foot.v);
  if (nearest.distance < 0) // no way leads to what is no number
    searchFrom(part.uLow, part.vLow);
  return nearest;
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::Descend(const VEXMathPoint& to, double u, double v,
                                                         const Limits& patch) const {
  const gp_Pnt target = VEXToKernel(to);
  const double uInside = 1e-10 * (patch.uHigh - patch.uLow), vInside = 1e-10 * (patch.vHigh - patch.vLow);
  gp_Pnt p;
  gp_Vec su, sv, suu, svv, suv;
  u = std::clamp(u, patch.uLow, patch.uHigh);
  v = std::clamp(v, patch.vLow, patch.vHigh);
  gp_Pnt at = _surface->Value(u, v);
  double value = at.SquareDistance(target);
  for (int step = 0; step < 50; ++step) {
    _surface->D2(std::clamp(u, patch.uLow + uInside, patch.uHigh - uInside),
                 std::clamp(v, patch.vLow + vInside, patch.vHigh - vInside), p, su, sv, suu, svv, suv);
    const gp_Vec from(target, at); // not from inside the patch: where it runs fast, that is elsewhere
    const double gu = from * su, gv = from * sv;
    // A value on a bound stays there while the slope pushes outwards.
    const bool uHeld = (u <= patch.uLow && gu >= 0) || (u >= patch.uHigh && gu <= 0);
    const bool vHeld = (v <= patch.vLow && gv >= 0) || (v >= patch.vHigh && gv <= 0);
    if (uHeld && vHeld)
      break;
    const double e = su.SquareMagnitude(), g = sv.SquareMagnitude();
    const double a = e + from * suu, b = su * sv + from * suv, c = g + from * svv;
    double du = vHeld ? StepDown(gu, a, e) : 0, dv = uHeld ? StepDown(gv, c, g) : 0;
    if (!uHeld && !vHeld) {
      if (e > 1e-20 * g && g > 1e-20 * e) {
        const gp_Vec2d down = StepDown(gu, gv, a, b, c, e, g);
        du = down.X(), dv = down.Y();
      } else { // a degenerate point: along what is left
        du = e > g ? StepDown(gu, a, e) : 0;
        dv = e > g ? 0 : StepDown(gv, c, g);
      }
      // A step over a bound ends there, and the other parameter takes the best place on it.
      const double toU = std::clamp(u + du, patch.uLow, patch.uHigh) - u;
      const double toV = std::clamp(v + dv, patch.vLow, patch.vHigh) - v;
      if (toU != du && toV == dv)
        du = toU, dv = StepDown(gv + b * du, c, g);
      else if (toV != dv && toU == du)
        dv = toV, du = StepDown(gu + b * dv, a, e);
    }
    const double beforeU = u, beforeV = v;
    const auto descend = [&](double byU, double byV) {
      for (int half = 0; half < 30; ++half, byU /= 2, byV /= 2) {
        const double nextU = std::clamp(beforeU + byU, patch.uLow, patch.uHigh);
        const double nextV = std::clamp(beforeV + byV, patch.vLow, patch.vHigh);
        const gp_Pnt next = _surface->Value(nextU, nextV);
        const double reached = next.SquareDistance(target);
        if (reached > value)
          continue;
        u = nextU, v = nextV, at = next, value = reached;
        return true;
      }
      return false;
    };
    const bool down = gu * du + gv * dv < 0 && descend(du, dv);
    if (!down && !descend(uHeld || e < 1e-30 ? 0 : -gu / e, vHeld || g < 1e-30 ? 0 : -gv / g))
      break;
    if (std::abs(u - beforeU) <= 1e-12 * (patch.uHigh - patch.uLow) &&
        std::abs(v - beforeV) <= 1e-12 * (patch.vHigh - patch.vLow))
      break;
  }
  return {u, v, VEXFromKernel(at), std::sqrt(value)};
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

std::vector<std::pair<double, double>> VEXNearestOnSurface::LowPlacesOnBorders(const VEXMathPoint& to,
                                                                               const Limits& part) const {
  std::vector<std::pair<double, double>> places;
  const auto search = [&](const std::vector<double>& samples, double low, double high, auto place) {
    std::vector<double> at = {low}, squares;
    std::copy_if(samples.begin(), samples.end(), std::back_inserter(at), [&](double t) { return t > low && t < high; });
    at.push_back(high);
    for (const double t : at) {
      const auto [u, v] = place(t);
      squares.push_back(VEXFromKernel(_surface->Value(u, v)).SquareDistanceTo(to));
    }
    for (std::size_t i = 0; i < at.size(); ++i)
      if ((i == 0 || squares[i] <= squares[i - 1]) && (i + 1 == at.size() || squares[i] <= squares[i + 1]))
        places.push_back(place(at[i]));
  };
  for (const double v : {part.vLow, part.vHigh})
    search(_us, part.uLow, part.uHigh, [v](double u) { return std::pair(u, v); });
  for (const double u : {part.uLow, part.uHigh})
    search(_vs, part.vLow, part.vHigh, [u](double v) { return std::pair(u, v); });
  return places;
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
  squares.resize(_samples->size());
  for (int i = i0; i < i1; ++i)
    for (int k = i * nv + j0; k < i * nv + j1; ++k)
      squares[static_cast<std::size_t>(k)] = (*_samples)[static_cast<std::size_t>(k)].SquareDistanceTo(to);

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
      const double here = at(i, j);
      if (here > at(i - 1, j) || here > at(i + 1, j) || here > at(i, j - 1) || here > at(i, j + 1))
        continue;
      // At a pole all are as near: those come first whose neighbours are.
      const double beside = at(i - 1, j) + at(i + 1, j) + at(i, j - 1) + at(i, j + 1);
      starts.push_back({here + 1e-9 * beside, _us[static_cast<std::size_t>(i)], _vs[static_cast<std::size_t>(j)]});
    }
  if (within) // its borders lie between the samples
    for (const auto& [u, v] : LowPlacesOnBorders(to, part))
      starts.push_back({VEXFromKernel(_surface->Value(u, v)).SquareDistanceTo(to), u, v});
  std::sort(starts.begin(), starts.end(), [](const Start& a, const Start& b) { return a.square < b.square; });
  if (starts.size() > most)
    starts.resize(most);
  if (within && (i1 - i0 < 4 || j1 - j0 < 4)) // a part between the samples
    starts.push_back({0, (part.uLow + part.uHigh) / 2, (part.vLow + part.vHigh) / 2});
  std::vector<Answer> answers = {FindNearest(to, part)};
  for (const Start& start : starts)
    answers.push_back(DescendAcross(to, start.u, start.v, part));
  std::stable_sort(answers.begin(), answers.end(),
                   [](const Answer& a, const Answer& b) { return a.distance < b.distance; });
  return answers;
}

std::vector<VEXNearestOnSurface::Turn> VEXNearestOnSurface::TurnsOf(const Limits& within) const {
  struct Stretch {
    double low, high, by;
  };
  const auto stretches = [](double low, double high, double first, double last, double period) {
    const double near = 1e-9 * (last - first);
    if (period == 0 || std::abs(last - first - period) > near || (low >= first - near && high <= last + near))
      return std::vector<Stretch>{{low, high, 0}};
    high = std::min(high, low + period); // further on are the same places
    std::vector<Stretch> turns;
    for (double by = period * std::floor((low - first + near) / period); first + by < high - near; by += period)
      turns.push_back({std::max(low - by, first), std::min(high - by, last), by});
    return turns.empty() ? std::vector<Stretch>{{first, last, 0}} : turns; // so far out that a turn is no difference
  };
  const Adaptor3d_Surface& surface = *_surface;
  std::vector<Turn> turns;
  for (const Stretch& u :
       stretches(within.uLow, within.uHigh, _limits.uLow, _limits.uHigh, surface.IsUPeriodic() ? surface.UPeriod() : 0))
    for (const Stretch& v : stretches(within.vLow, within.vHigh, _limits.vLow, _limits.vHigh,
                                      surface.IsVPeriodic() ? surface.VPeriod() : 0))
      turns.push_back({{u.low, u.high, v.low, v.high}, u.by, v.by});
  return turns;
}

std::vector<VEXNearestOnSurface::Answer> VEXNearestOnSurface::AnswersWithin(const VEXMathPoint& to, std::size_t most,
                                                                            const Limits* within) const {
  if (!within)
    return LocalAnswers(to, most, nullptr);
  std::vector<Answer> all;
  for (const Turn& turn : TurnsOf(*within))
    for (Answer answer : LocalAnswers(to, most, &turn.part)) {
      answer.u += turn.u, answer.v += turn.v;
      all.push_back(answer);
    }
  std::stable_sort(all.begin(), all.end(), [](const Answer& a, const Answer& b) { return a.distance < b.distance; });
  return all;
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::Find(const VEXMathPoint& to, const Limits* within) const {
  return within ? AnswersWithin(to, few, within).front() : FindNearest(to, _limits);
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::FindFrom(const VEXMathPoint& to, double u, double v,
                                                          const Limits* within) const {
  const Limits& all = within ? *within : _limits;
  u = std::clamp(u, all.uLow, all.uHigh), v = std::clamp(v, all.vLow, all.vHigh);
  const std::vector<Turn> turns = TurnsOf(all);
  const auto isOn = [](double t, double low, double high) { return t >= low - 1e-12 && t <= high + 1e-12; };
  // From turn to turn, as long as the way leads down.
  Answer best;
  for (std::size_t crossing = 0; crossing <= turns.size(); ++crossing) {
    const double before = best.distance;
    for (const auto& [part, byU, byV] : turns)
      if (isOn(u - byU, part.uLow, part.uHigh) && isOn(v - byV, part.vLow, part.vHigh)) {
        Answer answer = DescendAcross(to, std::clamp(u - byU, part.uLow, part.uHigh),
                                      std::clamp(v - byV, part.vLow, part.vHigh), part);
        answer.u += byU, answer.v += byV;
        if (best.distance < 0 || answer.distance < best.distance)
          best = answer;
      }
    if (turns.size() == 1 || (before >= 0 && best.distance >= before))
      break;
    u = best.u, v = best.v;
  }
  return best;
}

bool VEXNearestOnSurface::IsNearest(const VEXMathPoint& to, const Answer& answer) const {
  const auto cellOf = [](const std::vector<double>& at, double t) {
    return std::clamp(static_cast<int>(std::upper_bound(at.begin(), at.end(), t) - at.begin()) - 1, 0,
                      static_cast<int>(at.size()) - 2);
  };
  const int i = cellOf(_us, answer.u), j = cellOf(_vs, answer.v);
  const auto isNear = [](int a, int b, std::size_t samples, bool isClosed) {
    const int apart = std::abs(a - b);
    return apart <= 1 || (isClosed && apart >= static_cast<int>(samples) - 2);
  };
  const auto isBeside = [&](int k, int l) {
    return isNear(i, k, _us.size(), _uClosed) && isNear(j, l, _vs.size(), _vClosed);
  };
  constexpr double nothing = 1e-7;
  if (answer.distance <= nothing)
    return true;
  const double square = answer.distance * answer.distance;
  std::vector<CellFoot> feet;
  bool bendsRound = false;
  VisitCells(to, answer.distance, [&](int k, int l) {
    if (bendsRound)
      return;
    const VEXMathPoint& sample = (*_samples)[static_cast<std::size_t>(k) * _vs.size() + static_cast<std::size_t>(l)];
    bendsRound = !isBeside(k, l) && sample.SquareDistanceTo(to) < square + sample.SquareDistanceTo(answer.point) / 2;
    if (const CellFoot foot = FindCellFoot(to, k, l); foot.distance - foot.stray < answer.distance)
      feet.push_back(foot);
  });
  if (bendsRound)
    return false;
  // From most cells the way leads down to the answer, unless the surface bends round the point.
  const std::vector<CellFoot> lowest = KeepLowest(feet);
  return std::all_of(lowest.begin(), lowest.end(), [&](const CellFoot& low) {
    const bool mayHideBend = low.distance < answer.distance && low.stray > answer.distance;
    return isBeside(low.i, low.j) && !mayHideBend;
  });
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
  const auto isOnCrease = [](double t, const std::vector<double>& breaks) { // from a ridge any way leads down
    const double near = 1e-9 * (breaks.back() - breaks.front());
    return std::any_of(breaks.begin() + 1, breaks.end() - 1, [&](double at) { return std::abs(t - at) <= near; });
  };
  return (isOnCrease(answer.u, _uBreaks) || across(VEXFromKernel(su))) &&
         (isOnCrease(answer.v, _vBreaks) || across(VEXFromKernel(sv)));
}

bool VEXNearestOnSurface::IsFarthest(const VEXMathPoint& to, const Answer& foot) const {
  gp_Pnt p;
  gp_Vec su, sv, suu, svv, suv;
  _surface->D2(foot.u, foot.v, p, su, sv, suu, svv, suv);
  const gp_Vec from(VEXToKernel(to), p);
  const double e = su.SquareMagnitude(), g = sv.SquareMagnitude();
  if (e <= 1e-20 * g || g <= 1e-20 * e) // at a pole there is only the way that leads there
    return (e > g ? 1 + from * suu / e : 1 + from * svv / g) < 1e-6;
  const double xx = 1 + from * suu / e, yy = 1 + from * svv / g, xy = (su * sv + from * suv) / std::sqrt(e * g);
  const double middle = (xx + yy) / 2, apart = std::hypot((xx - yy) / 2, xy);
  constexpr double certain = 2e-4; // near the axis of a tube or the middle of a ball all round is as near
  return middle - apart < certain;
}

std::vector<VEXNearestOnSurface::Answer> VEXNearestOnSurface::FindFeet(const VEXMathPoint& to, double tolerance,
                                                                       const Limits* within) const {
  std::vector<Answer> feet;
  for (const Answer& answer : AnswersWithin(to, 32, within)) {
    const bool known = std::any_of(feet.begin(), feet.end(), [&](const Answer& foot) {
      return foot.point.DistanceTo(answer.point) <= 1e-7 + 1e-9 * answer.distance;
    });
    if (!known && IsFoot(to, answer, tolerance))
      feet.push_back(answer);
  }
  return feet;
}
