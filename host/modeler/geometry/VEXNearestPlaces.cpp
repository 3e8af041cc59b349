#include "VEXNearestPlaces.h"

#include <algorithm>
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
    if (answer.distance < 0 || !_search.IsFoot(point, answer, 0) || !_search.IsNearest(point, answer))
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

} // namespace

std::vector<VEXNearestPlace> VEXFindNearestPlaces(const VEXSurface* surface, const std::vector<VEXMathPoint>& points,
                                                  double reuse) {
  constexpr std::size_t worthAThread = 500;
  const VEXNearestOnSurface& search = VEXSearch(surface);
  const std::size_t cores = std::max(1u, std::thread::hardware_concurrency());
  const std::size_t part = std::max(worthAThread, (points.size() + cores - 1) / cores);
  std::vector<VEXNearestPlace> places(points.size());
  std::vector<std::future<void>> others;
  for (std::size_t from = part; from < points.size(); from += part)
    others.push_back(std::async(std::launch::async, [&, from, own = VEXNearestOnSurface(search, VEXAdaptor(surface))] {
      Find(own, std::span(points).subspan(from, std::min(part, points.size() - from)), reuse, &places[from]);
    }));
  Find(search, std::span(points).first(std::min(part, points.size())), reuse, places.data());
  for (std::future<void>& other : others)
    other.get();
  return places;
}
