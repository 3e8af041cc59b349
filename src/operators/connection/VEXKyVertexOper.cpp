#include "VEXKyVertexOper.h"

#include "VEXKyCleanValue.h"
#include "VEXKyMeetingEnds.h"
#include "VEXXHContext.h"

VEXKyVertexOper::VEXKyVertexOper(VEXKyPairOfVertices* pair)
    : _factory(pair && pair->GetPoint1() ? pair->GetPoint1()->GetHome() : nullptr), _pair(pair) {}

int VEXKyVertexOper::Run() {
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
  const double least = tolerance.GetSquaredLengthTolerance();
  return there.first.SquareNorm() >= least && there.second.SquareNorm() >= least &&
         !there.first.IsParallel(there.second) && SUCCEEDED(Binormal(there.first, there.second, binormal));
}

} // namespace

bool VEXKyVertexOper::Measure(const VEXKyMeetingEnds& ends) {
  _point = ends.GetPoint();
  const auto checker = ends.CreateChecker(_factory, _configuration);
  checker->SetTypeOfEvaluation(_evaluation);
  checker->SetNewSpecs(1);
  checker->Run();
  if (!checker->IsRunOK())
    return false;
  const VEXTolerance& tolerance = _factory ? _factory->GetToleranceObject() : VEXGetDefaultTolerance();
  _isSingular |= checker->IsSingular(0) || checker->IsSingular(1);
  double curvature = 0, rectifying = 0;
  checker->GetCurvatureAndAngle(curvature, rectifying);
  VEXMathVector first, second;
  const bool areBent = FindBinormal(ends.first, tolerance, first) && FindBinormal(ends.second, tolerance, second);
  const auto degrees = [](double radians, double least) { return VEXKyCleanValue(radians * VEXRadianToDegree, least); };
  _found = {.distance = VEXKyCleanValue(checker->GetDistance(), tolerance.GetResolution()),
            .angle = degrees(checker->GetAngle(), VEXKyLeastAngle),
            .curvature = VEXKyCleanValue(curvature, VEXKyLeastCurvature),
            .osculating = areBent ? degrees(first.GetAngleTo(second), VEXKyLeastAngle) : 0,
            .overlap = _evaluation & 8 ? double(checker->GetOverlap()) : 0,
            .rectifying = degrees(rectifying, 0),
            .comb = degrees(checker->GetCurvatureCombAngle(), VEXKyLeastCombAngle)};
  checker->GetNormal(_normal);
  return true;
}
