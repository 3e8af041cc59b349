/*
 * Times the search for the nearest places on a surface for 10,000 points at once. One benchmark
 * compares it with the kernel's local search, which walks from point to point, and requires
 * answers that are no farther away. The other compares a long sheet with a square one, with equal
 * numbers of points and control points, so that only the proportions differ.
 */
#include "Measure.h"

#include <Extrema_GenLocateExtPS.hxx>
#include <GeomAdaptor_Surface.hxx>

#include <cmath>
#include <memory>
#include <vector>

#include "VEXDistanceMin.h"
#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXKyDistanceOper.h"
#include "VEXNearestPlaces.h"
#include "WavySurface.h"

namespace {

/// Ten thousand points in rows above a spline surface of 100 by 100 control points, against the kernel's local search
/// on one core, which is told where the nearest place of the neighbour is.
void PointsAgainstSurface(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
  VEXMathSetOfPointsND points(3);
  constexpr int rows = 100, inRow = 100;
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < inRow; ++j)
      points.AddPoint(VEXMathPoint(20 + 9.5 * i, 20 + 9.5 * j, 50 + 10 * std::sin(0.3 * i + 0.2 * j)));
  VEXListPtrVEXGeometry geometry;
  geometry.Append(surface);

  const GeomAdaptor_Surface adaptor(VEXKernelSurface(surface));
  Extrema_GenLocateExtPS local(adaptor, 1e-9, 1e-9);
  struct Place {
    double u, v, distance;
  };
  // A local search finds a minimum near its start, not always the nearest of all, so the quality
  // of the start matters.
  const auto kernelPlace = [&](int i, const Place& start) {
    VEXMathPoint point;
    points.GetPoint(i, point);
    local.Perform({point.x, point.y, point.z}, start.u, start.v);
    Place found{0, 0, std::sqrt(local.SquareDistance())};
    local.Point().Parameter(found.u, found.v);
    return found;
  };
  std::vector<Place> places; // of the points themselves
  VEXMathPoint first;
  points.GetPoint(0, first);
  // The first point has no neighbour, so its start comes from a distance computation without a
  // hint. The distance of 0 stored with it is replaced in the first pass of the loop below.
  const std::unique_ptr<VEXDistanceMinPtSur> start(VEXCreateDistanceMin(&factory, first, surface));
  places.push_back({start->GetParam().GetU(), start->GetParam().GetV(), 0});
  // The point before in the same row, or for the first of a row the first of the row before: 205
  // starts from 204, and 200 from 100. Point 0 starts from its own place. The neighbour always has
  // a lower number, so its place is known when the list is filled in order.
  const auto neighbour = [&](int i) {
    return places[static_cast<std::size_t>(i % inRow > 0 ? i - 1 : std::max(0, i - inRow))];
  };
  for (int i = 0; i < rows * inRow; ++i) {
    const Place found = kernelPlace(i, neighbour(i));
    if (i == 0)
      places[0] = found;
    else
      places.push_back(found);
  }
  // The kernel's distance is only an upper bound here, since its search may have stopped at a
  // farther minimum. Being nearer is right, being farther by more than 1e-6 is not.
  const VEXKyDistanceOper measured(&factory, geometry, &points, 0);
  for (int i = 0; i < rows * inRow; ++i) {
    const double distance = measured.GetDistance(i);
    Demand(distance >= 0 && distance <= places[static_cast<std::size_t>(i)].distance + 1e-6,
           "the answer is not as near as the kernel's");
    // A distance alone could be right by chance, so the projected point must also lie that far
    // from the point.
    VEXMathPoint point;
    points.GetPoint(i, point);
    Demand(std::abs(point.DistanceTo(measured.GetProjectionPoint(i)) - distance) < 1e-9, "the projection is elsewhere");
  }
  Compare(
      state, "10,000 points measured against a surface", TimesOther(1.0 / 3),
      [&](int) { benchmark::DoNotOptimize(VEXKyDistanceOper(&factory, geometry, &points, 0).GetDistanceMax()); },
      [&](int) {
        for (int i = 0; i < rows * inRow; ++i)
          benchmark::DoNotOptimize(kernelPlace(i, neighbour(i)));
      },
      Clock::Passing);
}
VEX_BENCHMARK(PointsAgainstSurface);

/// On a wavy sheet, of which a search that goes on from point to point must not lose the nearest place.
void NearestOnLongSurface(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  // The returned call holds its own copy of the points, but only a pointer to the surface, which
  // the factory outside made.
  const auto find = [&](double length) {
    VEXMathGridOfPoints net(40, 40);
    // The waves follow the index and not the length, so the long sheet has as many of them as the
    // square one, only stretched.
    for (int i = 0; i < 40; ++i)
      for (int j = 0; j < 40; ++j)
        net(i, j) = {length * i / 39, 100.0 * j / 39, 5 * std::sin(0.3 * i) * std::cos(0.2 * j)};
    const VEXSurface* surface = factory.CreateNurbsSurface({3, 0, 37}, {3, 0, 37}, 0, net, nullptr);
    std::vector<VEXMathPoint> points;
    for (int i = 0; i < 10000; ++i)
      points.emplace_back(length * (0.05 + 0.9 * (i % 100) / 99), 5 + 90.0 * (i / 100) / 99, 8);
    return [surface, points](int) { return VEXFindNearestPlaces(surface, points, 0); };
  };
  const auto onLong = find(300), onSquare = find(100);
  // The control points lie between -5 and 5 in height, and so does the surface. A point at height
  // 8 thus has some place at most 8 + 5 = 13 below it, and the nearest can't be farther.
  for (const VEXNearestPlace& place : onLong(0))
    Demand(place.distance >= 0 && place.distance <= 13, "a place is not the nearest");
  Compare(state, "10,000 nearest places, thrice as long as wide against a square", TimesOther(2), onLong, onSquare);
}
VEX_BENCHMARK(NearestOnLongSurface);

} // namespace
