#include "VEXKyConnectCheckerLightOper.h"

#include <algorithm>

#include "VEXKyCrvConnectionOper.h"
#include "VEXKyEdgePoints.h"
#include "VEXKyNearestPlace.h"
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

/// One of two borders, as far as it is compared.
struct Rim {
  VEXCurve* curve;
  VEXCrvParam start, end;

  std::unique_ptr<VEXDistanceMinPtCrv> FindNearest(const VEXMathPoint& point) const {
    return VEXKyFindNearest(point, curve, start, end);
  }
};

/// An end of one border, beyond which the other may run on.
struct RimEnd {
  VEXMathPoint point;
  VEXMathVector along;
  double gap; // to the other border

  RimEnd(const Rim& rim, const VEXCrvParam& at, const Rim& other)
      : point(rim.curve->EvalPoint(at)), along(rim.curve->EvalFirstDeriv(at)),
        gap(other.FindNearest(point)->GetDistance()) {}
  /// Whether it is only the way back to this end that a place of the other border has to its nearest.
  bool IsPassed(const VEXMathPoint& place, VEXDistanceMinPtCrv& nearest) const {
    const VEXMathVector back = point - place;
    if (back.Norm() > 1.1 * nearest.GetDistance())
      return false;
    if (nearest.GetMathPoint().DistanceTo(point) > VEXGetDefaultTolerance().GetSmallLength())
      return nearest.GetDistance() > gap;
    return std::abs(back * along) > 1e-3 * back.Norm() * along.Norm(); // not right across
  }
};

struct Gap {
  double width = 0;
  VEXMathPoint at; // on the first border
};

/// How far a place of either border is at most from the nearest of the other.
Gap FindWidestGap(const VEXKyPairOfCurves& pair) {
  Gap widest;
  Rim rims[] = {{pair.GetCurve1()}, {pair.GetCurve2()}};
  if (!rims[0].curve || !rims[1].curve)
    return widest;
  pair.GetStartLimitCurve1(rims[0].start), pair.GetEndLimitCurve1(rims[0].end);
  pair.GetStartLimitCurve2(rims[1].start), pair.GetEndLimitCurve2(rims[1].end);
  const double resolution = VEXGetDefaultTolerance().GetResolution();
  for (const int side : {0, 1}) {
    const Rim &rim = rims[side], &other = rims[1 - side];
    std::vector<RimEnd> ends = {{other, other.start, rim}, {other, other.end, rim}};
    const auto nearest = other.FindNearest(ends[0].point);
    if (ends[0].point.DistanceTo(ends[1].point) < resolution)
      ends.clear(); // it is closed
    std::vector<VEXCrvEvalResult> places(121);
    rim.curve->Eval(VEXCrvLimits(rim.start, rim.end), 121, EvalPoint, places.data());
    for (const VEXCrvEvalResult& place : places) {
      nearest->SetPoint(place.point);
      if (nearest->GetDistance() >= widest.width && std::none_of(ends.begin(), ends.end(), [&](const RimEnd& end) {
            return end.IsPassed(place.point, *nearest);
          }))
        widest = {nearest->GetDistance(), side ? nearest->GetMathPoint() : place.point};
    }
  }
  if (widest.width < resolution)
    widest.width = 0;
  return widest;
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
  Gap gap;
  if (!VEXXHContext::Run([&] { gap = FindWidestGap(pair); }))
    return {};
  VEXKyPairOfCurves whole = pair; // the surfaces may have moved since the last run
  double tolerance = 0;
  whole.GetNeighborsTolerance(tolerance);
  VEXKyOneBorderOper border(&whole);
  border.SetLevelModifCCKOpe(2);
  border.SetNumberOfPoints(numberOfPoints);
  const auto runWithin = [&](double share) {
    whole.SetNeighborsTolerance(std::max(tolerance, share * gap.width));
    return border.Run();
  };
  if (!runWithin(1.5) && !runWithin(1.1)) // it may be wider between the places; within less a short joint counts, too
    return {};
  Reading reading;
  pair.GetEdge1(reading.borders[0]), pair.GetEdge2(reading.borders[1]);
  double at[3] = {};
  reading.distance = gap.width, reading.distanceAt = gap.at;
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
