/*
 * Measures how two curves meet at a pair of vertices. Run collects both ends and hands them to
 * Measure, which takes most values from VEXKyMeetingEnds and adds the angle between the osculating
 * planes itself. The getters return what the last Run stored.
 */
#include "VEXKyVertexOper.h"

#include "VEXKyCleanValue.h"
#include "VEXKyMeetingEnds.h"
#include "VEXXHContext.h"

VEXKyVertexOper::VEXKyVertexOper(VEXKyPairOfVertices* pair)
    : _factory(pair && pair->GetPoint1() ? pair->GetPoint1()->GetHome() : nullptr), _pair(pair) {}

int VEXKyVertexOper::Run() {
  // Only the measured values go back to 0. When the run stops early, _point and _normal stay as
  // they were.
  _found = {};
  if (!_pair)
    return 0;
  const VEXKyMeetingEnds ends(*_pair);
  if (!ends.AreComplete())
    return 0;
  bool isMeasured = false;
  VEXXHContext::Run([&] { isMeasured = Measure(ends); });
  return isMeasured;
}

namespace {

/// Of the plane that a curve bends in; false where it is straight or stands still.
bool FindBinormal(const VEXKyMeetingEnds::End& end, const VEXTolerance& tolerance, VEXMathVector& binormal) {
  VEXCrvEvalResult there;
  end.curve->Eval(end.point->GetParam(), EvalUpToSecondDerivative, there);
  // Squared lengths need the squared tolerance. The parallel test comes after both length tests,
  // as a vector of almost no length has no usable direction.
  const double least = tolerance.GetSquaredLengthTolerance();
  return there.first.SquareNorm() >= least && there.second.SquareNorm() >= least &&
         !there.first.IsParallel(there.second) && SUCCEEDED(Binormal(there.first, there.second, binormal));
}

} // namespace

bool VEXKyVertexOper::Measure(const VEXKyMeetingEnds& ends) {
  _point = ends.GetPoint();
  const auto found = ends.Measure(_factory, _configuration, _evaluation);
  if (!found)
    return false;
  const VEXTolerance& tolerance = _factory ? _factory->GetToleranceObject() : VEXGetDefaultTolerance();
  VEXMathVector first, second;
  const bool areBent = FindBinormal(ends.first, tolerance, first) && FindBinormal(ends.second, tolerance, second);
  second *= ends.first.material * ends.second.material; // as if both ran the same way
  // A straight curve has no osculating plane, so the angle then counts as 0.
  const double osculating = areBent ? first.GetAngleTo(second) * VEXRadianToDegree : 0;
  _found = {.distance = found->distance,
            .angle = found->angle,
            .curvature = found->curvature,
            .osculating = VEXKyCleanValue(osculating, VEXKyLeastAngle),
            .overlap = found->overlap,
            .rectifying = found->rectifying,
            .comb = found->comb};
  // Adds up over the runs of this object; a later regular meeting does not clear it.
  _isSingular |= found->isSingular;
  _normal = found->normal;
  return true;
}
