/*
 * Prepares a surface for nearest-place searches by sampling it once, in the constructor.
 * Parameters are spread by smooth pieces and by length, the grid of points is taken at them, and
 * each cell gets a stray and a reach from how the samples bend. Tiles and blocks then enclose the
 * cells in balls. The order matters: cells need the samples, and the radii of tiles need the reach
 * of the cells.
 */
#include "VEXNearestOnSurface.h"

#include <GeomAdaptor_Surface.hxx>
#include <TColStd_Array1OfReal.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"
#include "VEXSurfaceGrid.h"

namespace {

VEXNearestOnSurface::Limits LimitsOf(const Adaptor3d_Surface& surface) {
  return {surface.FirstUParameter(), surface.LastUParameter(), surface.FirstVParameter(), surface.LastVParameter()};
}

/// The bounds of this sort of interval between low and high, both included.
std::vector<double> Bounds(const TColStd_Array1OfReal& all, double low, double high) {
  std::vector<double> bounds = {low};
  // Inner bounds that coincide with an end are left out, as they would make pieces of no width.
  // The ends themselves are put in exactly as given.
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
  // A surface of this kind is evaluated as a whole grid at once; others are asked point by point,
  // with v running fastest, which is the order in which the samples are indexed.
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
  // Rounded up, so that 24 over 5 pieces gives 5 parts each and 25 in all.
  const int pieces = static_cast<int>(bounds.size()) - 1, parts = std::max(1, (least + pieces - 1) / pieces);
  std::vector<double> even;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i)
    for (int k = 0; k < parts; ++k)
      even.push_back(bounds[i] + (bounds[i + 1] - bounds[i]) * k / parts);
  even.push_back(bounds.back());

  const auto points = pointsAt(even);
  // Each interval keeps its greatest length over all the lines, while the total is that of the
  // longest single line. A line that shrinks to a point, as at a pole, therefore hides no
  // stretching elsewhere.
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
    // An interval is divided by its share of the longest line: with 24 asked for and a length of
    // 120, one of 15 gets 3 parts, and one of 4 stays whole. A surface without any length keeps
    // the even division, which also avoids dividing by zero.
    const int more = longest > 0 ? std::clamp(static_cast<int>(lengths[i] * least / longest), 1, 50) : 1;
    for (int k = 0; k < more; ++k)
      spread.push_back(even[i] + (even[i + 1] - even[i]) * k / more);
  }
  spread.push_back(even.back());
  return spread;
}

// The library lists plane, cylinder, cone, sphere and torus first, so the comparison separates
// these from Bezier, B-spline and other surfaces.
int LeastSamples(GeomAbs_SurfaceType type) { return type == GeomAbs_Plane ? 2 : type <= GeomAbs_Torus ? 24 : 40; }

} // namespace

VEXNearestOnSurface::VEXNearestOnSurface(const Handle(Adaptor3d_Surface) & surface)
    : _surface(surface), _limits(LimitsOf(*surface)) {
  const Limits& limits = _limits;
  // Descents stop at these coarser breaks, where the first derivative may jump. The samples below
  // are instead spread over the pieces between breaks of any derivative.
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
  const auto samples = std::make_shared<VEXMathGridOfPoints>(PointsOf(surface, _us, _vs));
  // The pointer leads to the array but shares ownership of the whole grid, which keeps the points
  // alive.
  _samples = std::shared_ptr<const VEXMathPoint[]>(samples, samples->GetPointArray());
  const std::size_t nv = _vs.size(), lastRow = (_us.size() - 1) * nv;
  // One pair of opposite border samples that lie apart is enough to make a direction open.
  _uClosed = _vClosed = true;
  for (std::size_t j = 0; j < nv; ++j)
    _uClosed &= _samples[j].DistanceTo(_samples[lastRow + j]) < 1e-7;
  for (std::size_t i = 0; i < _us.size(); ++i)
    _vClosed &= _samples[i * nv].DistanceTo(_samples[i * nv + nv - 1]) < 1e-7;
  MakeCells();
  MakeTiles();
}

/// How far the surface may stray is told by how much the samples bend next to a cell.
void VEXNearestOnSurface::MakeCells() {
  const std::size_t nu = _us.size(), nv = _vs.size();
  const VEXMathPoint* const samples = _samples.get();
  std::vector<float> bendU(nu * nv), bendV(nu * nv); // at each sample; none on a border
  std::vector<char> sharp(nu * nv);
  const auto measure = [&](std::size_t k, std::size_t step, float& bend) {
    constexpr double least = 0.8; // cosine
    const VEXMathVector before = samples[k] - samples[k - step], after = samples[k + step] - samples[k];
    // This is the length of the second difference, which is zero for evenly spaced samples on a
    // straight line.
    bend = static_cast<float>((after - before).Norm());
    const double along = before * after;
    // A turn of more than about 37 degrees is sharp. The squares spare the roots but lose the
    // sign, hence the separate test for turning back. Steps (1, 0) and (1, 1) give 1 < 0.64 * 2,
    // so 45 degrees is sharp; coinciding samples give 0 < 0 and are not.
    sharp[k] |= along < 0 || along * along < least * least * (before * before) * (after * after);
  };
  for (std::size_t i = 0; i < nu; ++i)
    for (std::size_t j = 0; j < nv; ++j) {
      const std::size_t k = i * nv + j;
      if (i > 0 && i + 1 < nu)
        measure(k, nv, bendU[k]);
      if (j > 0 && j + 1 < nv)
        measure(k, 1, bendV[k]);
    }
  const auto cells = std::make_shared<std::vector<Cell>>();
  cells->reserve((nu - 1) * (nv - 1));
  for (std::size_t i = 0; i + 1 < nu; ++i)
    for (std::size_t j = 0; j + 1 < nv; ++j) {
      const std::size_t k = i * nv + j;
      const auto most = [k, nv](const std::vector<float>& bends) {
        return std::max(std::max(bends[k], bends[k + nv]), std::max(bends[k + 1], bends[k + nv + 1]));
      };
      const VEXMathPoint &first = samples[k], &u = samples[k + nv], &v = samples[k + 1], &last = samples[k + nv + 1];
      // A chord departs from a smooth curve by about an eighth of the second difference. The last
      // term is the gap between the mean of the four corners and the middle of the diagonal, which
      // the flat triangles miss on a twisted cell. Bends of 0.8 and 0.4 with a twist of 0.2 give
      // 0.15 + 0.05 = 0.2.
      const double stray = (most(bendU) + most(bendV)) / 8 + ((u - first) + (v - last)).Norm() / 4;
      const VEXMathPoint centre = CentreOfCell(i, j);
      const double size = std::sqrt( // the last sample lies as far as the first
          std::max({centre.SquareDistanceTo(first), centre.SquareDistanceTo(u), centre.SquareDistanceTo(v)}));
      // Conversion to float may round down; this margin is greater than that loss, so the stored
      // values do not fall below the computed ones.
      constexpr double rounding = 1 + 1e-6;
      cells->push_back({static_cast<float>((size + stray) * rounding), static_cast<float>(stray * rounding),
                        (sharp[k] | sharp[k + nv] | sharp[k + 1] | sharp[k + nv + 1]) != 0});
    }
  _cells = cells;
}

void VEXNearestOnSurface::MakeTiles() {
  constexpr int tile = 4, block = 4 * tile;
  const int nu = static_cast<int>(_us.size()) - 1, nv = static_cast<int>(_vs.size()) - 1; // of cells
  for (int i0 = 0; i0 < nu; i0 += block)
    for (int j0 = 0; j0 < nv; j0 += block) {
      // The tiles of a block lie next to each other in the list, so first and last suffice to find
      // them. Along 24 cells the blocks start at 0 and 16, and the second holds only two tiles in
      // that direction.
      Block all{_tiles.size(), 0, {}, 0};
      for (int i = i0; i < std::min(i0 + block, nu); i += tile)
        for (int j = j0; j < std::min(j0 + block, nv); j += tile)
          _tiles.push_back(MakeTile(i, std::min(i + tile, nu), j, std::min(j + tile, nv)));
      all.last = _tiles.size();
      all.centre = _tiles[(all.first + all.last) / 2].centre;
      // The distance between centres plus the radius of the tile encloses every ball inside,
      // though not as tightly as possible.
      for (std::size_t k = all.first; k < all.last; ++k)
        all.radius = std::max(all.radius, all.centre.DistanceTo(_tiles[k].centre) + _tiles[k].radius);
      _blocks.push_back(all);
    }
}

VEXNearestOnSurface::Tile VEXNearestOnSurface::MakeTile(int i0, int i1, int j0, int j1) const {
  const std::size_t nv = _vs.size();
  // The centre is a sample and not a mean, because the search takes its distance as one that the
  // surface attains. Cells 4 to 8 give row 6.
  Tile tile{i0, i1, j0, j1, _samples[static_cast<std::size_t>((i0 + i1) / 2) * nv + (j0 + j1) / 2], 0};
  for (std::size_t i = i0; i < static_cast<std::size_t>(i1); ++i)
    for (std::size_t j = j0; j < static_cast<std::size_t>(j1); ++j)
      tile.radius =
          std::max(tile.radius, tile.centre.DistanceTo(CentreOfCell(i, j)) + (*_cells)[i * (nv - 1) + j].reach);
  return tile;
}
