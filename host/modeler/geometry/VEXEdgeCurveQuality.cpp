/*
 * Measures the greatest distance between two curves of an edge curve over a stretch of its
 * parameters. The constructor turns the two end points into parameters, GapAt compares the curves
 * at one parameter, and ComputeMaxGap samples the stretch and refines around the worst sample.
 */
#include "VEXEdgeCurveQuality.h"

#include <algorithm>

#include "VEXSearch.h"

VEXEdgeCurveQuality::VEXEdgeCurveQuality(VEXGeoFactory*, VEXEdgeCurve* together, VEXPoint* start, VEXPoint* end,
                                         VEXCurve* first, VEXCurve* second)
    : _together(together), _curves{first, second} {
  VEXCrvLimits limits;
  together->GetLimits(limits);
  const auto place = [&](const VEXPoint* point, const VEXCrvParam& otherwise) {
    const auto* on = dynamic_cast<const VEXPointOnCurve*>(point);
    // A point made on this very edge curve already carries the parameter. Any other point is
    // searched for, and a null one gives the limit.
    if (on && on->GetCurve() == together)
      return on->GetParam().GetParam();
    return point ? VEXSearch(together).Find(point->GetMathPoint()).parameter : otherwise.GetParam();
  };
  _start = place(start, limits.GetLow());
  _end = place(end, limits.GetHigh());
}

double VEXEdgeCurveQuality::GapAt(double at) const {
  VEXMathPoint points[2];
  for (int i = 0; i < 2; ++i) {
    VEXCrvParam on;
    // A curve that is not a member is replaced by the edge curve itself, so the gap is then
    // measured against the reference.
    points[i] = _together->GetParamOn(_curves[i], {at, 0, 0}, on) ? _curves[i]->EvalPoint(on)
                                                                  : _together->EvalPoint({at, 0, 0});
  }
  return points[0].DistanceTo(points[1]);
}

double VEXEdgeCurveQuality::ComputeMaxGap(VEXCrvParam* where, int) const {
  constexpr int steps = 50;
  double worst = _start, most = -1;
  const auto take = [&](double at) {
    if (const double gap = GapAt(at); gap > most)
      most = gap, worst = at;
  };
  for (int i = 0; i <= steps; ++i)
    take(_start + (_end - _start) * i / steps);
  const auto [low, high] = std::minmax(_start, _end);
  // The step starts at half the sample distance and halves each round: over 0 to 100 the samples
  // lie 2 apart and the steps are 1, 0.5 and so on down to 1e-5. When start and end coincide the
  // loop does not run.
  for (double step = (high - low) / steps / 2; step > 1e-7 * (high - low); step /= 2)
    for (const double at : {worst - step, worst + step})
      if (at >= low && at <= high)
        take(at);
  if (where)
    *where = _together->CreateParam(worst);
  return most;
}
