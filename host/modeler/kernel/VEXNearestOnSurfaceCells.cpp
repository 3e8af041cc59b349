/*
 * Finds the place of a surface nearest to a point by way of the sampled cells, and tells whether a
 * known answer can be accepted as the nearest. VisitCells goes from blocks to tiles to cells and
 * skips what lies beyond a reach. FindCellFoot replaces a cell by two flat triangles, and
 * KeepLowest thins the feet to those with no nearer neighbour. FindNearest starts a descent on the
 * real surface from the feet that can still win, while IsNearest judges from the feet and samples
 * alone. Each foot carries a stray, the allowance for how far the surface may leave its triangles.
 */
#include "VEXNearestOnSurface.h"

#include <ElSLib.hxx>

#include <algorithm>
#include <limits>

#include "VEXKernelGuard.h"
#include "VEXTriangleFoot.h"

namespace {

/// The feet of a point on either side of the axis, since near the tip no sample tells where they are; none on others.
std::vector<std::pair<double, double>> PlacesOnCone(const Adaptor3d_Surface& surface, const VEXMathPoint& to) {
  if (surface.GetType() != GeomAbs_Cone)
    return {};
  const gp_Cone cone = surface.Cone();
  double u, v;
  ElSLib::Parameters(cone, VEXToKernel(to), u, v);
  // Half a turn to the other side, kept within one turn: 1 becomes about 4.14, and 4 becomes about
  // 0.86.
  const double beyond = u < VEXPI ? u + VEXPI : u - VEXPI;
  const gp_Pnt base = ElSLib::Value(beyond, 0, cone);
  // The v of a cone is a length along its straight line, so the points at v = 0 and v = 1 are one
  // unit apart. The product is therefore already the v of the foot on the opposite line and needs
  // no division.
  return {{u, v}, {beyond, gp_Vec(base, VEXToKernel(to)) * gp_Vec(base, ElSLib::Value(beyond, 1, cone))}};
}

} // namespace

VEXNearestOnSurface::CellFoot VEXNearestOnSurface::FindCellFoot(const VEXMathPoint& to, int i, int j) const {
  const std::size_t nv = _vs.size(), u = static_cast<std::size_t>(i), v = static_cast<std::size_t>(j);
  const VEXMathPoint* first = &_samples[u * nv + v];
  // Both triangles share the diagonal from the first corner to the last. In the low one u grows
  // along both edges from the first corner but v only along the diagonal; in the high one it is
  // the other way round. Weights of 0.25 and 0.5 in the low one thus give 0.75 of the cell in u
  // and 0.5 in v.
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

/// The feet beside which none is nearer; of equal ones the first.
std::vector<VEXNearestOnSurface::CellFoot> VEXNearestOnSurface::KeepLowest(const std::vector<CellFoot>& feet) const {
  constexpr double far = std::numeric_limits<double>::infinity();
  static thread_local std::vector<double> distances; // far between two calls
  // The table serves every surface on this thread and only grows. A call writes the entries of its
  // own feet and resets just those before it returns, so the work depends on the number of feet,
  // not of cells. Leaving early without the reset would give later calls false neighbours.
  if (distances.size() < _cells->size())
    distances.resize(_cells->size(), far);
  const int nu = static_cast<int>(_us.size()) - 1, nv = static_cast<int>(_vs.size()) - 1;
  const auto next = [](int k, int n, bool isClosed) {
    // Beside a closed seam -1 becomes n - 1 and n becomes 0. On an open border the index falls
    // back on a cell already in the neighbourhood, which changes nothing.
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
        // Of two equal neighbours the one with the lower index stays, so a tie never removes both.
        // The cell also meets itself here and passes, unless its distance is not a number: then
        // both comparisons fail and the foot is dropped.
        isLow &= distances[other] > foot.distance || (distances[other] == foot.distance && other >= own);
      }
    if (isLow)
      lowest.push_back(foot);
  }
  for (const CellFoot& foot : feet)
    distances[indexOf(foot.i, foot.j)] = far;
  return lowest;
}

/// The cells that may come within a reach, which may shrink on the way.
template <class Visit>
void VEXNearestOnSurface::VisitCells(const VEXMathPoint& to, const double& reach, const Visit& visit) const {
  const std::size_t nv = _vs.size();
  const auto isBeyond = [&](const auto& ball) {
    // The reach is read anew for each ball and cell, because the visitor may lower it through the
    // same variable. Near finds early on therefore spare whole blocks later.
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
  // The centre of a tile is a sample, so its distance is one the surface really attains and a fair
  // first reach. Only centres whose cell lies wholly in the part count; without any the reach
  // stays infinite and nothing is skipped at first.
  for (const Tile& tile : _tiles)
    if (isIn((tile.i0 + tile.i1) / 2, (tile.j0 + tile.j1) / 2))
      reach = std::min(reach, tile.centre.SquareDistanceTo(to));
  reach = std::sqrt(reach);
  std::vector<CellFoot> feet;
  VisitCells(to, reach, [&](int i, int j) {
    CellFoot foot = FindCellFoot(to, i, j);
    if (isIn(i, j)) {
      // The surface comes at least this near within the cell. A foot at 5 with a stray of 1 sets
      // the reach to 6; a cell at 8 with a stray of 1 is then out, as it comes no nearer than 7.
      reach = std::min(reach, foot.distance + foot.stray);
    } else {
      // A cell cut by the border of the part never lowers the reach, since its foot may lie
      // outside. If the clamped foot leaves the cell, the two do not overlap and the cell is
      // skipped.
      foot.u = std::clamp(foot.u, part.uLow, part.uHigh), foot.v = std::clamp(foot.v, part.vLow, part.vHigh);
      const std::size_t u = static_cast<std::size_t>(i), v = static_cast<std::size_t>(j);
      if (foot.u < _us[u] || foot.u > _us[u + 1] || foot.v < _vs[v] || foot.v > _vs[v + 1])
        return;
    }
    if (foot.distance - foot.stray <= reach)
      feet.push_back(foot);
  });
  // Feet taken early were measured against a longer reach than the final one.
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
    // These come after the lowest and must promise more to be tried: at distance 10 a stray of 2
    // shrinks to 0.5, so a descent starts only while the best is beyond 9.5 instead of 8.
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

bool VEXNearestOnSurface::IsNearest(const VEXMathPoint& to, const Answer& answer) const {
  const auto cellOf = [](const std::vector<double>& at, double t) {
    // A value on a sample belongs to the cell after it, and the last value to the last cell: with
    // samples 0, 1, 2 the value 1 gives cell 1, and 2 is clamped to 1 as well.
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
    const VEXMathPoint& sample = _samples[static_cast<std::size_t>(k) * _vs.size() + static_cast<std::size_t>(l)];
    // On a plane square to the line from the point to the answer, the two squares would add up in
    // full; half of the second leaves room for bending. With the answer at 3 and a sample 4 away
    // from it, a plane gives 25, and anything below 9 + 8 = 17 counts as bending round.
    bendsRound = !isBeside(k, l) && sample.SquareDistanceTo(to) < square + sample.SquareDistanceTo(answer.point) / 2;
    if (const CellFoot foot = FindCellFoot(to, k, l); foot.distance - foot.stray < answer.distance) {
      feet.push_back(foot);
      bendsRound |= (*_cells)[static_cast<std::size_t>(k) * (_vs.size() - 1) + static_cast<std::size_t>(l)].isSharp;
    }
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
