#include "VEXKyConnectCheckerLightOper.h"

#include "VEXKyCrvConnectionOper.h"
#include "VEXKyOneVertexOper.h"
#include "VEXKySurfConnectionOper.h"
#include "VEXSettingRepository.h"
#include "VEXXHContext.h"

VEXKyConnectCheckerLightOper::VEXKyConnectCheckerLightOper(VEXBody* body1, VEXBody* body2) : _bodies{body1, body2} {
  if (!body1 || !body2)
    return;
  const auto hasFaces = [](const VEXBody* body) {
    VEXListPtrVEXCell faces;
    body->GetAllCells(faces, 2);
    return faces.Size() > 0;
  };
  const bool areSurfaces = hasFaces(body1) || hasFaces(body2);
  _type = areSurfaces ? VEXKyCCKSurfaces : VEXKyCCKCurves;
  VEXXHContext::Run([&] { areSurfaces ? FindBorders(body1, body2) : FindEnds(body1, body2); });
}

namespace {

/// A tolerance that lets two borders run together wherever they face each other, so that none of their gap is left out.
double GetWidestGap(const VEXKyPairOfCurves& pair) {
  VEXKyPairOfCurves whole(pair.GetCurve1(), pair.GetCurve2()); // without a tolerance: its borders are sampled
  VEXCrvParam at;
  pair.GetStartLimitCurve1(at), whole.SetStartLimitCurve1(at);
  pair.GetEndLimitCurve1(at), whole.SetEndLimitCurve1(at);
  pair.GetStartLimitCurve2(at), whole.SetStartLimitCurve2(at);
  pair.GetEndLimitCurve2(at), whole.SetEndLimitCurve2(at);
  whole.SetSurface1(pair.GetSurface1()), whole.SetSurface2(pair.GetSurface2());
  VEXKyOneBorderOper samples(&whole);
  samples.SetComputationLevel(VEXKyPtsToCrvDistOper::Distances);
  double on1[3] = {}, on2[3] = {};
  if (samples.Run())
    samples.GetDistanceMaxLocation(on1, on2);
  return VEXMathPoint(on1).DistanceTo(VEXMathPoint(on2));
}

} // namespace

void VEXKyConnectCheckerLightOper::FindBorders(VEXBody* body1, VEXBody* body2) {
  VEXKySurfConnectionOper finder(body1, body2, nullptr);
  finder.SetToleranceMode(0);
  finder.Run();
  for (VEXKyPairOfCurves* pair = nullptr; finder.GetNextPairOfCurves(pair);)
    _borders.push_back(*pair);
}

VEXKyConnectCheckerLightOper::VEXKyConnectCheckerLightOper(const VEXKyPairOfCurves& pair)
    : _type(VEXKyCCKSurfaces), _borders{pair} {}

void VEXKyConnectCheckerLightOper::FindEnds(VEXBody* body1, VEXBody* body2) {
  VEXKyCrvConnectionOper finder(body1, body2);
  finder.Run();
  double least = VEXMathInfinite;
  for (VEXKyPairOfVertices* pair = nullptr; finder.GetNextPairOfVertices(pair);)
    if (const double apart = pair->GetPoint1()->GetMathPoint().DistanceTo(pair->GetPoint2()->GetMathPoint());
        apart < least) { // both ends of a short wire may be near enough
      least = apart;
      _ends = std::make_unique<VEXKyPairOfVertices>(*pair);
    }
}

void VEXKyConnectCheckerLightOper::Run() {
  _status = 0;
  _distance = _angle = _curvature = 0;
  _distanceAt = _angleAt = _curvatureAt = VEXMathPoint();
  if (_type == VEXKyCCKSurfaces)
    MeasureBorders();
  else if (_type == VEXKyCCKCurves && _ends)
    VEXXHContext::Run([this] { MeasureEnds(); });
}

void VEXKyConnectCheckerLightOper::MeasureBorders() {
  for (const VEXKyPairOfCurves& pair : _borders)
    if (MeasureBorders(pair))
      return;
}

bool VEXKyConnectCheckerLightOper::MeasureBorders(const VEXKyPairOfCurves& pair) {
  int numberOfPoints = 30;
  if (auto* settings = VEXSettingRepository::GetRepository("VEXKyConnectChecker"))
    settings->ReadSetting("NbPts", &numberOfPoints);
  VEXKyPairOfCurves whole = pair; // the surfaces may have moved since the last run
  double tolerance = 0;
  whole.GetNeighborsTolerance(tolerance);
  whole.SetNeighborsTolerance(std::max(tolerance, 1.1 * GetWidestGap(pair)));
  VEXKyOneBorderOper border(&whole);
  border.SetLevelModifCCKOpe(2);
  border.SetNumberOfPoints(numberOfPoints);
  _status = border.Run();
  if (!_status)
    return false;
  double at[3] = {};
  border.GetMaxGap(_distance), border.GetMaxGapPoint1(at), _distanceAt = VEXMathPoint(at);
  border.GetMaxAngle(_angle), border.GetMaxAnglePoint1(at), _angleAt = VEXMathPoint(at);
  border.GetMaxCurvature(_curvature), border.GetMaxCurvaturePoint1(at), _curvatureAt = VEXMathPoint(at);
  return true;
}

void VEXKyConnectCheckerLightOper::MeasureEnds() {
  VEXKyOneVertexOper ends(_ends.get());
  ends.SetLevelModifCrvCCKOpe(1);
  _status = ends.Run();
  if (!_status)
    return;
  _distance = ends.GetDistance();
  _angle = ends.GetAngle();
  _curvature = ends.GetCurvature();
}
