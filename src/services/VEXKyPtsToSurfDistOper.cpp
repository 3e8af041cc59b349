/*
 * Finds for each wanted point its distance to a surface and the nearest place there, all from
 * within the constructor. Run first searches from the parameter of the previous answer, and keeps
 * the result only if it is perpendicular to the surface and Samples sees no rival elsewhere; else
 * it searches again without a start. Store writes each answer and keeps the indices of the least
 * and greatest distance.
 */
#include "VEXKyPtsToSurfDistOper.h"

#include <memory>
#include <vector>

#include "VEXXHContext.h"

namespace {

/// Points of a surface at even ratios. A search that starts next to the answer finds only what is nearest thereabouts;
/// the samples tell whether another part of the surface may be nearer.
class Samples {
public:
  explicit Samples(const VEXSurface& surface) {
    VEXSurLimits limits;
    surface.GetLimits(limits);
    limits.GetExtremities(_uLow, _vLow, _uHigh, _vHigh);
    for (int i = 0; i <= steps; ++i)
      for (int j = 0; j <= steps; ++j) {
        VEXSurParam param;
        param.SetParam(static_cast<double>(i) / steps, static_cast<double>(j) / steps, limits);
        _points.push_back(surface.EvalPoint(param));
        const VEXMathPoint& point = _points.back();
        // The current point is already last in the list, so its neighbour in the row before stands
        // 41 places ahead of it, at end() - 42.
        if (i > 0)
          _gap = std::max(_gap, point.SquareDistanceTo(*(_points.end() - steps - 2)));
        if (j > 0)
          _gap = std::max(_gap, point.SquareDistanceTo(*(_points.end() - 2)));
      }
  }

  /// Whether all samples that could belong to a nearer place lie beside the answer.
  bool Confirm(const VEXMathPoint& point, const VEXSurParam& answer, double distance) const {
    const double u = steps * (answer.GetU() - _uLow) / (_uHigh - _uLow);
    const double v = steps * (answer.GetV() - _vLow) / (_vHigh - _vLow);
    // In a square cell the nearest corner is at most half a diagonal away, and the square of that
    // is half the squared side. With distance 3 and a gap of 2, samples nearer than the root of 9
    // + 1 count as rivals.
    const double rival = distance * distance + _gap / 2;
    const VEXMathPoint* sample = _points.data();
    for (int i = 0; i <= steps; ++i)
      for (int j = 0; j <= steps; ++j, ++sample)
        if (point.SquareDistanceTo(*sample) < rival && (std::abs(i - u) > 1.5 || std::abs(j - v) > 1.5))
          return false;
    return true;
  }

private:
  static constexpr int steps = 40;
  double _uLow, _vLow, _uHigh, _vHigh;
  double _gap = 0; // the squared distance between neighbours, where it is largest
  std::vector<VEXMathPoint> _points;
};

bool IsPerpendicular(const VEXMathPoint& point, const VEXMathPoint& foot, const VEXMathVector& normal, double within) {
  // Taking the part along the normal from the squared distance leaves the squared sideways offset,
  // provided the normal has length one. Rounding can make it slightly negative, hence the absolute
  // value.
  const VEXMathVector away = point - foot;
  const double along = away * normal;
  return std::abs(away.SquareNorm() - along * along) <= within * within;
}

} // namespace

VEXKyPtsToSurfDistOper::VEXKyPtsToSurfDistOper(VEXGeoFactory* factory, VEXSurface* surface,
                                               VEXMathSetOfPointsND* points, double* distances,
                                               VEXMathSetOfPointsND* projections, int* selection, double tolerance)
    : _factory(factory), _surface(surface), _points(points), _reuse(4 * tolerance * tolerance), _distances(distances),
      _projections(projections), _selection(selection) {
  // _reuse is a squared distance: a tolerance of 0.5 gives 1, so points up to 1 apart may share a
  // start. Zero lifts this limit.
  if (_factory && _surface && _points)
    Run();
}

VEXMathPoint VEXKyPtsToSurfDistOper::GetPoint(int i) const {
  VEXMathPoint point;
  _points->GetPoint(i, point);
  return point;
}

bool VEXKyPtsToSurfDistOper::IsWanted(int i) const {
  if (!_selection)
    return true;
  // Each int holds 32 points: point 37 is bit 5 of word 1. With a selection the caller must fill
  // the distances beforehand, as only those at -1 are computed.
  const bool isChosen = (static_cast<unsigned>(_selection[i / 32]) >> (i % 32)) & 1u;
  return isChosen && _distances[i] == -1;
}

void VEXKyPtsToSurfDistOper::Run() {
  const double resolution = _factory->GetResolution();
  std::unique_ptr<VEXDistanceMinPtSur> search;
  std::unique_ptr<const Samples> samples;
  // If this yields no search, each wanted point gets -1; if only the samples are missing, each
  // takes the full search.
  VEXXHContext::Run([&] {
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    search.reset(VEXCreateDistanceMin(_factory, configuration, VEXMathO, _surface, 1, 1));
    samples = std::make_unique<const Samples>(*_surface);
  });
  if (_projections && !_selection)
    _projections->Reset();

  struct Last {
    VEXMathPoint point;
    VEXSurParam param;
  };
  std::optional<Last> last;
  const auto findFromLast = [&](const VEXMathPoint& point) {
    if (!last || !samples || (_reuse != 0 && point.SquareDistanceTo(last->point) > _reuse))
      return false;
    search->SetPoint(point, last->param);
    search->Run();
    VEXMathDirection normal;
    return _surface->EvalNormal(search->GetParam(), normal) &&
           IsPerpendicular(point, search->GetMathPoint(), normal, resolution) &&
           samples->Confirm(point, search->GetParam(), search->GetDistance());
  };
  for (int i = 0; i < _points->GetNumberOfPoints(); ++i) {
    if (!IsWanted(i))
      continue;
    const VEXMathPoint point = GetPoint(i);
    const bool found = search && VEXXHContext::Run([&] {
                         if (!findFromLast(point)) {
                           search->SetPoint(point);
                           search->Run();
                         }
                         last = {point, search->GetParam()};
                       });
    Store(i, found ? search->GetDistance() : -1, found ? search->GetMathPoint() : point);
  }
}

void VEXKyPtsToSurfDistOper::Store(int i, double distance, const VEXMathPoint& projection) {
  _distances[i] = distance;
  if (_projections && !_selection)
    _projections->AddPoint(projection);
  else if (_projections && distance != -1)
    _projections->ReplacePoint(i, projection);

  // A distance within the tolerance of the current extreme does not replace it, so the earlier
  // point stays. A failure, -1, can be the greatest only at index 0 and is never the least.
  const double least = _factory->GetToleranceObject().GetComparisonTolerance();
  if (i == 0 || distance > (_max < 0 ? -1 : _distances[_max]) + least)
    _max = i;
  if (distance != -1 && (_min < 0 || distance < _distances[_min] - least))
    _min = i;
}
