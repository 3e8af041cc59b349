#include "VEXTryConfusionCrvCrv.h"

#include "VEXSearch.h"

VEXTryConfusionCrvCrv::VEXTryConfusionCrvCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* a,
                                             const VEXCrvLimits& limitsA, VEXCurve* b, const VEXCrvLimits& limitsB, double tolerance)
    : VEXGeoOperator(configuration), _factory(factory), _curves{a, b}, _limits{limitsA, limitsB}, _tolerance(tolerance) {}

int VEXTryConfusionCrvCrv::Run() {
  _ran = true;
  const VEXNearestOnCurve::Range within[2] = {VEXRange(_limits[0]), VEXRange(_limits[1])};
  const auto onSecond = [&](double t) { return VEXSearch(_curves[1]).Find(_curves[0]->EvalPoint({t, 0, 0}), &within[1]); };
  VEXGuard([&] {
    // The common part begins and ends where one of the curves does.
    std::vector<double> bounds = {within[0].low, within[0].high};
    for (const double t : {within[1].low, within[1].high})
      if (const auto foot = VEXSearch(_curves[0]).Find(_curves[1]->EvalPoint({t, 0, 0}), &within[0]); foot.distance <= _tolerance)
        bounds.push_back(foot.parameter);
    std::sort(bounds.begin(), bounds.end());
    const int samples = std::max(9, 3 * _curves[0]->GetNumberOfArcs());
    double best = 0, from = bounds[0];
    for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
      bool together = true;
      double length = 0;
      VEXMathPoint last = _curves[0]->EvalPoint({bounds[i], 0, 0});
      for (int k = 0; k <= samples && together; ++k) {
        const double t = bounds[i] + (bounds[i + 1] - bounds[i]) * k / samples;
        const VEXMathPoint here = _curves[0]->EvalPoint({t, 0, 0});
        length += last.DistanceTo(here);
        last = here;
        together = onSecond(t).distance <= _tolerance;
      }
      if (!together) {
        from = bounds[i + 1];
        continue;
      }
      length = 0;
      last = _curves[0]->EvalPoint({from, 0, 0});
      for (int k = 1; k <= samples; ++k) {
        const VEXMathPoint here = _curves[0]->EvalPoint({from + (bounds[i + 1] - from) * k / samples, 0, 0});
        length += last.DistanceTo(here);
        last = here;
      }
      if (length > std::max(best, _tolerance)) {
        best = length;
        _common[0][0] = from;
        _common[0][1] = bounds[i + 1];
      }
    }
    if (best > 0)
      for (int end = 0; end < 2; ++end)
        _common[1][end] = onSecond(_common[0][end]).parameter;
  });
  return 0;
}

int VEXTryConfusionCrvCrv::GetConfusion() {
  if (!_ran)
    Run();
  return _common[0][0] != _common[0][1] && _common[1][0] != _common[1][1];
}

VEXEdgeCurve* VEXTryConfusionCrvCrv::GetEdgeCurve(VEXPointOnEdgeCurve*& start, VEXPointOnEdgeCurve*& end) {
  if (!GetConfusion())
    return nullptr;
  VEXListPtrVEXCurve curves;
  VEXCrvLimits limits[2];
  VEXRawCollint senses;
  for (int i = 0; i < 2; ++i) {
    curves.Append(_curves[i]);
    limits[i] = VEXCrvLimits(_curves[i]->CreateParam(_common[i][0]), _curves[i]->CreateParam(_common[i][1]));
    senses.Append(_common[i][0] < _common[i][1] ? 1 : -1);
  }
  const auto made = VEXVar<VEXEdgeCurve>::Take(new VEXEdgeCurve);
  made->SetCurves(curves, limits, senses);
  VEXEdgeCurve* together = _factory->Hold<VEXEdgeCurve>(made);
  const auto at = [&](double t) { return static_cast<VEXPointOnEdgeCurve*>(_factory->CreatePointOnCurve(together, together->CreateParam(t))); };
  start = at(_common[0][0]);
  end = at(_common[0][1]);
  return together;
}

VEXTryConfusionCrvCrv* VEXCreateTryConfusionCrvCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* a,
                                                   const VEXCrvLimits& limitsA, VEXCurve* b, const VEXCrvLimits& limitsB, double tolerance) {
  return VEXReady(std::make_unique<VEXTryConfusionCrvCrv>(factory, configuration, a, limitsA, b, limitsB, tolerance), 0);
}
