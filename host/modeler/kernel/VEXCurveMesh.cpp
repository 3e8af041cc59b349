/*
 * Turns a curve into a chain of points whose straight pieces keep limits of sag, turn and length.
 * The chain grows only at its end: the stretch from the last point to the next target is judged by
 * samples, split where it asks for more, and its parts are gone through in order. Given parameters
 * must rise, and each ends up in the chain. Watched ones are evaluated once and sharpen the
 * judgement of the stretch they lie in.
 */
#include "VEXCurveMesh.h"

#include <Adaptor3d_Curve.hxx>

#include <algorithm>
#include <cmath>

#include "VEXKernelGuard.h"
#include "VEXSmoothBounds.h"

namespace {

constexpr int MostLevels = 12, MostParts = 4; // 4 to the power of 12 pieces between two given points

// Keeps the point function and the limits by reference, so it must not outlive them. Watched
// parameters must come sorted, as they are found by binary search.
class Chain {
public:
  Chain(double low, double high, const std::vector<double>& watched, const std::function<VEXMathPoint(double)>& pointAt,
        const VEXMeshLimits& limits)
      : _pointAt(pointAt), _limits(limits) {
    for (const double t : watched)
      if (t > low && t < high)
        _watched.emplace_back(t, pointAt(t));
    Put(low, pointAt(low));
  }

  void GoTo(double t) { Go(t, _pointAt(t), 0); }
  VEXCurveMesh Take() { return std::move(_mesh); }

private:
  void Put(double t, const VEXMathPoint& point) {
    _mesh.params.push_back(t);
    _mesh.points.push_back(point);
  }

  // Starts from the last point put, so parts have to be done from low to high. The last part takes
  // the given end itself, so rounding can't shift a given parameter.
  void Go(double to, const VEXMathPoint& end, int level) {
    const double from = _mesh.params.back();
    const int parts = level < MostLevels ? PartsTo(to, end) : 1;
    for (int i = 1; i < parts; ++i) {
      const double t = from + (to - from) * i / parts;
      Go(t, _pointAt(t), level + 1);
    }
    parts > 1 ? Go(to, end, level + 1) : Put(to, end);
  }

  /// How many pieces it takes, as the curve is seen at a few places.
  int PartsTo(double to, const VEXMathPoint& end) {
    const double from = _mesh.params.back();
    const VEXMathPoint start = _mesh.points.back();
    std::vector<Place> places;
    // At the thirds, since an S-shaped curve can cross its chord in the middle and would look
    // straight from there.
    for (const double t : {from + (to - from) / 3, to - (to - from) / 3})
      places.emplace_back(t, _pointAt(t));
    const auto isBefore = [](const Place& a, const Place& b) { return a.first < b.first; };
    const auto first = std::upper_bound(_watched.begin(), _watched.end(), Place(from, {}), isBefore);
    // If both ends are the same watched parameter, the first search stops behind the second; the
    // maximum then leaves an empty range instead of a reversed one.
    places.insert(places.end(), first,
                  std::max(first, std::lower_bound(_watched.begin(), _watched.end(), Place(to, {}), isBefore)));
    std::sort(places.begin(), places.end(), isBefore);
    double sag = 0, turn = 0, length = 0;
    VEXMathPoint before = start;
    VEXMathVector way;
    int ways = 0;
    const auto pass = [&](const VEXMathPoint& point) {
      const VEXMathVector next = point - before;
      if (next.SquareNorm() < 1e-20)
        return;
      if (++ways > 1)
        turn += way.GetAngleTo(next);
      length += next.Norm();
      way = next;
      before = point;
    };
    for (const auto& [t, point] : places) {
      sag = std::max(sag, VEXDistanceToChord(point, start, end));
      pass(point);
    }
    pass(end);
    // An arc that turns by 0.6 shows 0.4 between its three chords; times 3/2 that is 0.6 again.
    if (ways > 1)
      turn *= static_cast<double>(ways) / (ways - 1); // half a piece at each end is not seen
    // Sag shrinks with the square of the length, so four times too much asks for two pieces: 2 *
    // 0.999 rounds up to 2.
    double wanted = std::max(std::sqrt(sag / _limits.sag), turn / _limits.angle);
    if (_limits.step > 0)
      wanted = std::max(wanted, length / _limits.step);
    return std::clamp(static_cast<int>(std::ceil(wanted * 0.999)), 1, MostParts);
  }

  using Place = std::pair<double, VEXMathPoint>;
  std::vector<Place> _watched;
  const std::function<VEXMathPoint(double)>& _pointAt;
  const VEXMeshLimits& _limits;
  VEXCurveMesh _mesh;
};

} // namespace

double VEXDistanceToChord(const VEXMathPoint& p, const VEXMathPoint& a, const VEXMathPoint& b) {
  const VEXMathVector chord = b - a, from = p - a;
  const double square = chord.SquareNorm();
  // Beyond an end the distance is to that end: from (13, 4, 0) to the chord (0, 0, 0) to (10, 0,
  // 0) it is 5, not 4. Where both ends coincide, it is to the start.
  const double along = square > 0 ? std::clamp(from * chord / square, 0.0, 1.0) : 0;
  return (from - chord * along).Norm();
}

VEXCurveMesh VEXMeshBetween(const std::vector<double>& params, const std::vector<double>& watched,
                            const std::function<VEXMathPoint(double)>& pointAt, const VEXMeshLimits& limits) {
  Chain chain(params.front(), params.back(), watched, pointAt, limits);
  for (std::size_t i = 1; i < params.size(); ++i)
    chain.GoTo(params[i]);
  return chain.Take();
}

// Bounds asked for with C1 become points of the chain; the others, divided further on arcs, are
// only watched.
VEXCurveMesh VEXMeshOf(const Adaptor3d_Curve& curve, double low, double high, const VEXMeshLimits& limits) {
  return VEXGuard([&] {
    return VEXMeshBetween(
        VEXSmoothBounds(curve, low, high, GeomAbs_C1),
        VEXDivideArcs(VEXSmoothBounds(curve, low, high), VEXPartsOfArc(curve)),
        [&curve](double t) { return VEXFromKernel(curve.Value(t)); }, limits);
  });
}
