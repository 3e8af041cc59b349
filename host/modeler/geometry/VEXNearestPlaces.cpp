/*
 * Shares the points out in parts among the calling thread and helper threads, which draw the start
 * of their next part from one atomic counter. Each part writes only to its own slots of the
 * result, so the order of the points is kept without a lock. Helpers search a copy of the surface,
 * the calling thread the original.
 */
#include "VEXNearestPlaces.h"

#include <GeomAdaptor_Surface.hxx>

#include <algorithm>
#include <atomic>
#include <future>
#include <span>
#include <system_error>
#include <thread>

#include "VEXNearestFollower.h"
#include "VEXSearch.h"
#include "VEXXHContext.h"

namespace {

void Find(const VEXNearestOnSurface& search, std::span<const VEXMathPoint> points, double reuse,
          VEXNearestPlace* places) {
  // Each part has its own follower, so its first point has no predecessor to start from.
  VEXNearestFollower follower(search, reuse);
  for (const VEXMathPoint& point : points) {
    VEXXHContext::Run([&] {
      const VEXNearestOnSurface::Answer answer = VEXGuard([&] { return follower.Find(point); });
      *places = {answer.point, VEXFinite(answer.distance)};
    });
    // Stepping on outside the guarded call keeps the later points in their slots when one search
    // fails and leaves its distance at -1.
    ++places;
  }
}

/// The same search on a copy of the surface: cores that count their references to one object wait for each other.
VEXNearestOnSurface ForThisThread(const VEXNearestOnSurface& search, const VEXSurface* surface) {
  const VEXNearestOnSurface::Limits& limits = search.GetLimits();
  const auto copy = VEXGuard([&] { return Handle(Geom_Surface)::DownCast(VEXKernelSurface(surface)->Copy()); });
  return {search, new GeomAdaptor_Surface(copy, limits.uLow, limits.uHigh, limits.vLow, limits.vHigh)};
}

} // namespace

std::vector<VEXNearestPlace> VEXFindNearestPlaces(const VEXSurface* surface, const std::vector<VEXMathPoint>& points,
                                                  double reuse) {
  constexpr std::size_t part = 250;
  const VEXNearestOnSurface& search = VEXSearch(surface);
  std::vector<VEXNearestPlace> places(points.size());
  std::atomic<std::size_t> next = 0;
  const auto findParts = [&](const VEXNearestOnSurface& own) {
    // With 600 points the parts start at 0, 250 and 500, and the last one holds 100.
    for (std::size_t from = next.fetch_add(part); from < points.size(); from = next.fetch_add(part))
      Find(own, std::span(points).subspan(from, std::min(part, points.size() - from)), reuse, &places[from]);
  };
  // The calling thread counts as one of these: 600 points allow one helper, fewer than 500 none.
  // If the number of cores is unknown and reported as 0, the calling thread does all the work.
  const std::size_t threads = std::min<std::size_t>(std::thread::hardware_concurrency(), points.size() / part);
  // Declared after the counter and the results, so that if an exception leaves the function the
  // futures wait for their threads before those are destroyed.
  std::vector<std::future<void>> others;
  try {
    for (std::size_t i = 1; i < threads; ++i)
      others.push_back(std::async(std::launch::async, [&] { findParts(ForThisThread(search, surface)); }));
  } catch (const std::system_error&) { // no more threads are to be had: it goes on with those there are
  }
  findParts(search);
  // Besides waiting, get() passes on an exception thrown in a helper.
  for (std::future<void>& other : others)
    other.get();
  return places;
}
