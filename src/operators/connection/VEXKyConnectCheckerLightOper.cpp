#include "VEXKyConnectCheckerLightOper.h"

#include <algorithm>

#include "VEXKyCrvConnectionOper.h"
#include "VEXKyEdgePoints.h"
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

double GetLength(const VEXKyPairOfCurves& pair) { // of the shorter border
  VEXEdge *edge1 = nullptr, *edge2 = nullptr;
  pair.GetEdge1(edge1);
  pair.GetEdge2(edge2);
  return std::min(VEXKyEdgePoints::Of(edge1).GetLength(), VEXKyEdgePoints::Of(edge2).GetLength());
}

} // namespace

void VEXKyConnectCheckerLightOper::FindBorders(VEXBody* body1, VEXBody* body2) {
  VEXKySurfConnectionOper finder(body1, body2, nullptr);
  finder.SetToleranceMode(0);
  finder.Run();
  for (VEXKyPairOfCurves* pair = nullptr; finder.GetNextPairOfCurves(pair);)
    _borders.push_back({*pair, GetLength(*pair)});
  std::sort(_borders.begin(), _borders.end(), [](const Joint& a, const Joint& b) { return a.length > b.length; });
}

VEXKyConnectCheckerLightOper::VEXKyConnectCheckerLightOper(const VEXKyPairOfCurves& pair)
    : _type(VEXKyCCKSurfaces), _borders{{pair}} {}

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

/// The far side of a narrow strip runs as long beside a neighbour as the side that they share. It runs beside that side
/// too, which tells it from a border that only follows on a nearer one.
bool VEXKyConnectCheckerLightOper::Reading::IsNearerOnTheSameBorder(const Reading& other) const {
  if (distance >= other.distance)
    return false;
  for (const int shared : {0, 1})
    if (borders[shared] == other.borders[shared]) {
      const VEXKyEdgePoints &near = VEXKyEdgePoints::Of(borders[1 - shared]),
                            &far = VEXKyEdgePoints::Of(other.borders[1 - shared]);
      return far.GetMostBeside(near, distance + other.distance) > far.GetLength() / 2;
    }
  return false;
}

void VEXKyConnectCheckerLightOper::MeasureBorders() {
  constexpr double asLong = 1 - 1e-3;
  double longest = 0;
  std::vector<Reading> readings;
  for (const auto& [pair, length] : _borders) {
    if (!readings.empty() && length < asLong * longest)
      break;
    if (const std::optional<Reading> reading = Measure(pair)) {
      readings.push_back(*reading);
      longest = std::max(longest, length);
    }
  }
  const auto take = [](double value, const VEXMathPoint& at, double& worst, VEXMathPoint& worstAt) {
    if (value >= worst)
      worst = value, worstAt = at;
  };
  for (const Reading& one : readings)
    if (std::none_of(readings.begin(), readings.end(),
                     [&](const Reading& other) { return other.IsNearerOnTheSameBorder(one); })) {
      take(one.distance, one.distanceAt, _distance, _distanceAt);
      take(one.angle, one.angleAt, _angle, _angleAt);
      take(one.curvature, one.curvatureAt, _curvature, _curvatureAt);
    }
  _status = !readings.empty();
}

std::optional<VEXKyConnectCheckerLightOper::Reading>
VEXKyConnectCheckerLightOper::Measure(const VEXKyPairOfCurves& pair) {
  int numberOfPoints = 30;
  if (auto* settings = VEXSettingRepository::GetRepository("VEXKyConnectChecker"))
    settings->ReadSetting("NbPts", &numberOfPoints);
  VEXKyPairOfCurves whole = pair; // the surfaces may have moved since the last run
  double tolerance = 0;
  whole.GetNeighborsTolerance(tolerance);
  whole.SetNeighborsTolerance(std::max(tolerance, 3 * GetWidestGap(pair))); // wider between the samples
  VEXKyOneBorderOper border(&whole);
  border.SetLevelModifCCKOpe(2);
  border.SetNumberOfPoints(numberOfPoints);
  if (!border.Run())
    return {};
  Reading reading;
  pair.GetEdge1(reading.borders[0]), pair.GetEdge2(reading.borders[1]);
  double at[3] = {};
  border.GetMaxGap(reading.distance), border.GetMaxGapPoint1(at), reading.distanceAt = VEXMathPoint(at);
  border.GetMaxAngle(reading.angle), border.GetMaxAnglePoint1(at), reading.angleAt = VEXMathPoint(at);
  border.GetMaxCurvature(reading.curvature), border.GetMaxCurvaturePoint1(at), reading.curvatureAt = VEXMathPoint(at);
  return reading;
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
