/*
 * Finds the longest stretch that two curves share and makes an edge curve of it. Run stores the
 * ends of the stretch on either curve; GetConfusion and both forms of GetEdgeCurve work from these
 * and start the search themselves if it is still due. The derived class starts from the curves'
 * own limits and the factory's resolution.
 */
#include "VEXTryConfusionCrvCrv.h"

#include "VEXLongestStretch.h"
#include "VEXSearch.h"
#include "VEXTemporary.h"

// Without a factory the home of the first curve is taken, so that curve must not be null then.
VEXTryConfusionCrvCrv::VEXTryConfusionCrvCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                             VEXCurve* a, const VEXCrvLimits& limitsA, VEXCurve* b,
                                             const VEXCrvLimits& limitsB, double tolerance)
    : VEXGeoOperator(configuration),
      _factory(factory ? factory : a->GetHome()), _curves{a, b}, _limits{limitsA, limitsB}, _tolerance(tolerance) {}

int VEXTryConfusionCrvCrv::Run() {
  _ran = true;
  const VEXCommonStretch common =
      VEXFindLongestStretch(VEXPartOf(_curves[0], _limits[0]), VEXPartOf(_curves[1], _limits[1]), _tolerance);
  for (int i = 0; i < 2; ++i) {
    _common[i][0] = common.from[i];
    _common[i][1] = common.to[i];
  }
  return 0;
}

int VEXTryConfusionCrvCrv::GetConfusion() {
  if (!_ran)
    Run();
  // Equal ends on either curve mean that there is no stretch, and the answer is 0.
  return _common[0][0] != _common[0][1] && _common[1][0] != _common[1][1];
}

VEXEdgeCurve* VEXTryConfusionCrvCrv::GetEdgeCurve(VEXCrvParam& start, VEXCrvParam& end) {
  if (!GetConfusion())
    return nullptr;
  VEXListPtrVEXCurve curves;
  VEXCrvLimits limits[2];
  VEXRawCollint senses;
  for (int i = 0; i < 2; ++i) {
    curves.Append(_curves[i]);
    limits[i] = VEXCrvLimits({_common[i][0], 0, 0}, {_common[i][1], 0, 0});
    // A stretch from 2 to 5 on the first curve and from 9 to 6 on the second gives the senses 1
    // and -1, and the limits are passed in that same order.
    senses.Append(_common[i][0] < _common[i][1] ? 1 : -1);
  }
  const auto made = VEXVar<VEXEdgeCurve>::Take(new VEXEdgeCurve);
  made->SetCurves(curves, limits, senses);
  VEXEdgeCurve* together = _factory->Hold<VEXEdgeCurve>(made);
  // Both ends are given in parameters of the first curve.
  start = together->CreateParam(_common[0][0]);
  end = together->CreateParam(_common[0][1]);
  return together;
}

VEXEdgeCurve* VEXTryConfusionCrvCrv::GetEdgeCurve(VEXPointOnEdgeCurve*& start, VEXPointOnEdgeCurve*& end) {
  VEXCrvParam params[2];
  VEXTemporary<VEXEdgeCurve> together(GetEdgeCurve(params[0], params[1]));
  if (!together)
    return nullptr;
  // If making the second point throws, the two temporaries take the edge curve and the first point
  // out of the factory again. The second point needs none, as nothing is created after it.
  VEXTemporary<VEXPointOnCurve> first(_factory->CreatePointOnCurve(together, params[0]));
  end = static_cast<VEXPointOnEdgeCurve*>(_factory->CreatePointOnCurve(together, params[1]));
  start = static_cast<VEXPointOnEdgeCurve*>(first.Keep());
  return together.Keep();
}

namespace {
VEXCrvLimits LimitsOf(const VEXCurve* curve) {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  return limits;
}
} // namespace

VEXEdgeCurveComputation::VEXEdgeCurveComputation(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                 VEXCurve* a, VEXCurve* b)
    : VEXTryConfusionCrvCrv(factory, configuration, a, LimitsOf(a), b, LimitsOf(b), 0) {
  // Asks the member, not the argument, which may be null.
  _tolerance = _factory->GetResolution();
}

VEXTryConfusionCrvCrv* VEXCreateTryConfusionCrvCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                   VEXCurve* a, const VEXCrvLimits& limitsA, VEXCurve* b,
                                                   const VEXCrvLimits& limitsB, double tolerance) {
  return VEXReady(std::make_unique<VEXTryConfusionCrvCrv>(factory, configuration, a, limitsA, b, limitsB, tolerance),
                  0);
}
VEXEdgeCurveComputation* VEXCreateEdgeCurveComputation(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                       VEXCurve* a, VEXCurve* b) {
  // Not run yet, so limits and tolerance can still be set; the first question runs it.
  return new VEXEdgeCurveComputation(factory, configuration, a, b);
}
