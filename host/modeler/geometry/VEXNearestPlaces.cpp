#include "VEXNearestPlaces.h"

#include <GeomAdaptor_Surface.hxx>

#include <algorithm>
#include <atomic>
#include <future>
#include <span>
#include <thread>

#include "VEXSearch.h"
#include "VEXXHContext.h"

namespace {

using Answer = VEXNearestOnSurface::Answer;

/// Follows points that lie one beside the other.
class Follower {
public:
  Follower(const VEXNearestOnSurface& search, double reuse) : _search(search), _reuse(reuse) {}

  Answer Find(const VEXMathPoint& point) {
    Answer answer;
    if (_last.distance >= 0 && (_reuse == 0 || point.SquareDistanceTo(_point) <= _reuse))
      answer = _search.FindFrom(point, _last.u, _last.v);
    if (answer.distance < 0 || !_search.IsFoot(point, answer, 1e-7) || !_search.IsNearest(point, answer))
      answer = _search.Find(point);
    _point = point;
    _last = answer;
    return answer;
  }

private:
  const VEXNearestOnSurface& _search;
  double _reuse;
  VEXMathPoint _point;
  Answer _last; // none yet without a distance
};

void Find(const VEXNearestOnSurface& search, std::span<const VEXMathPoint> points, double reuse,
          VEXNearestPlace* places) {
  Follower follower(search, reuse);
  for (const VEXMathPoint& point : points) {
    VEXXHContext::Run([&] {
      const Answer answer = VEXGuard([&] { return follower.Find(point); });
      *places = {answer.point, VEXFinite(answer.distance)};
    });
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
    for (std::size_t from = next.fetch_add(part); from < points.size(); from = next.fetch_add(part))
      Find(own, std::span(points).subspan(from, std::min(part, points.size() - from)), reuse, &places[from]);
  };
  const std::size_t threads = std::min<std::size_t>(std::thread::hardware_concurrency(), points.size() / part);
  std::vector<std::future<void>> others;
  for (std::size_t i = 1; i < threads; ++i)
    others.push_back(std::async(std::launch::async, [&] { findParts(ForThisThread(search, surface)); }));
  findParts(search);
  for (std::future<void>& other : others)
    other.get();
  return places;
}
