/*
 * Compares two curves at one point of each: distance, tangent angle, curvature and whether they
 * fold back on each other. Run first gathers point, tangent, way into the curve and curvature
 * vector for each side, then derives all the results from these pairs. The creating function fills
 * in the sides, and a smaller checker shares the test for a curve that stands still.
 */
#include "VEXConnectCheckerInterfaceOfCurves.h"

#include <algorithm>

#include "VEXCurvatureDeviation.h"
#include "VEXLocalAnalysis.h"
#include "VEXPartTolerance.h"

namespace {

bool StandsStill(const VEXEdgeCurve* curve, double at) {
  return curve->EvalFirstDeriv({at, 0, 0}).Norm() < VEXToleranceOf(curve).GetSmallLength();
}

} // namespace

int VEXConnectCheckerInterfaceOfCurves::Run() {
  _ran = false;
  VEXMathPoint points[2];
  VEXMathVector tangents[2], ways[2], bends[2]; // ways lead into the curves, bends are curvature vectors
  _normal = {};
  for (int i = 0; i < 2; ++i) {
    const Side& side = _sides[i];
    points[i] = side.curve->EvalPoint({side.at, 0, 0});
    _singular[i] = StandsStill(side.curve, side.at);
    VEXMathVector along = side.curve->EvalFirstDeriv({side.at, 0, 0});
    // The ends of an edge may come in either order.
    const auto [low, high] = std::minmax(side.ends[0], side.ends[1]);
    // Where the derivative vanishes, a chord over a ten-thousandth of the range on either side
    // gives the direction. At an end of the edge it is held to the range and becomes one-sided.
    if (_singular[i]) { // by the neighbourhood
      const double step = 1e-4 * (high - low);
      along = side.curve->EvalPoint({std::min(side.at + step, high), 0, 0}) -
              side.curve->EvalPoint({std::max(side.at - step, low), 0, 0});
    }
    along.Normalize();
    tangents[i] = along * side.sense;
    // The half in which the place lies tells the way: at 9 between 0 and 10 the curve lies behind,
    // so the tangent is turned round. The sense plays no part in this.
    ways[i] = 2 * side.at > low + high ? -along : along;
    const VEXLocalAnalysis1D bend(side.curve, {side.at, 0, 0});
    // A straight or singular side keeps the null vector, which the steps below take as no
    // curvature.
    if (!_singular[i] && bend.IsARegularParam() && bend.GetCurvature() > 1e-12)
      bends[i] = bend.GetMainNormal() * bend.GetCurvature();
  }
  _distance = points[0].DistanceTo(points[1]);
  _angle = tangents[0].GetAngleTo(tangents[1]);
  // Curves that go on smoothly have opposite ways and a product near -1. It is positive when the
  // ways are less than a right angle apart.
  _overlap = ways[0] * ways[1] > 1e-9;
  // The second curvature counts as negative when the bends point apart, so 0.1 against an opposite
  // 0.1 is compared as 0.1 with -0.1 and not as equal.
  _curvature = VEXCurvatureDeviation(bends[0].Norm(), bends[0] * bends[1] < 0 ? -bends[1].Norm() : bends[1].Norm());
  _combAngle = VEXCombAngle(bends[0], bends[1]);
  // Planes have no sense, so the angle is folded to the smaller one: 3 radians become about 0.14.
  _rectifying = std::min(_combAngle, VEXPI - _combAngle);
  _normal = bends[0].Norm() > 0 ? bends[0] : bends[1];
  _normal.Normalize();
  _ran = true;
  return 0;
}

VEXConnectCheckerInterfaceOfCurves* VEXCreateConnectChecker(VEXGeoFactory*, VEXSoftwareConfiguration* configuration,
                                                            VEXEdgeCurve* first, VEXPointOnEdgeCurve** ends,
                                                            short sense, VEXEdgeCurve* second,
                                                            VEXPointOnEdgeCurve** endsOfSecond, short senseOfSecond,
                                                            VEXPointOnEdgeCurve* at1, VEXPointOnEdgeCurve* at2) {
  const auto side = [](VEXEdgeCurve* curve, VEXPointOnEdgeCurve** ends, short sense, const VEXPointOnEdgeCurve* at) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    // The given ends count only when both are there; otherwise the curve's own limits stand in for
    // the two of them.
    const bool hasEnds = ends && ends[0] && ends[1];
    const double low = hasEnds ? ends[0]->GetParam().GetParam() : limits.GetLow().GetParam(),
                 high = hasEnds ? ends[1]->GetParam().GetParam() : limits.GetHigh().GetParam();
    // A sense of 0 counts as 1, so the tangent is multiplied by 1 or -1 and keeps its length.
    return VEXConnectCheckerInterfaceOfCurves::Side{
        curve, {low, high}, sense < 0 ? short(-1) : short(1), at->GetParam().GetParam()};
  };
  return new VEXConnectCheckerInterfaceOfCurves(configuration, side(first, ends, sense, at1),
                                                side(second, endsOfSecond, senseOfSecond, at2));
}

// Returns 1 when done, unlike the Run above, which returns 0.
int VEXConnectCheckerCrvUtilities::Run() {
  _singular = StandsStill(_curve, _at.GetParam());
  return 1;
}
