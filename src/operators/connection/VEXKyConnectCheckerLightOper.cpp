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

/// One of two borders, as far as it is compared: from 0 to 1.
struct Rim {
  VEXCurve* curve;
  VEXCrvParam start, end;

  VEXCrvParam GetParam(double ratio) const {
    VEXCrvParam param;
    param.SetParam(ratio, start, end);
    return param;
  }
  VEXMathPoint At(double ratio) const { return curve->EvalPoint(GetParam(ratio)); }
  /// Just before an end: in it control points in one place leave no direction.
  VEXMathVector GetAlong(double ratio) const {
    return curve->EvalFirstDeriv(GetParam(std::clamp(ratio, 0.001, 0.999)));
  }
  /// Over the last tenth before an end.
  double GetTurn(int end) const { return GetAlong(end).GetAngleTo(GetAlong(end ? 0.9 : 0.1)); }
  bool IsClosed() const { return At(0).DistanceTo(At(1)) < VEXGetDefaultTolerance().GetResolution(); }
  std::unique_ptr<VEXDistanceMinPtCrv> FindNearest(const VEXMathPoint& point) const {
    return VEXKyFindNearest(point, curve, start, end);
  }
};

/// An end of one border, beyond which the other may run on.
class RimEnd {
public:
  RimEnd(const Rim& rim, const Rim& other, int end) : _point(other.At(end)) {
    const auto nearest = rim.FindNearest(_point);
    const double gap = nearest->GetDistance();
    _foot = nearest->GetParam().GetParam();
    nearest->SetPoint(other.At(0.5));
    _middle = nearest->GetParam().GetParam();
    const int own = IsBeyond(rim.end); // the end of the rim on that side
    _isPassed = rim.IsClosed() || rim.At(own).DistanceTo(_point) > 3 * gap + VEXGetDefaultTolerance().GetResolution();
    _along = rim.GetTurn(own) < other.GetTurn(end) ? rim.GetAlong(own) : other.GetAlong(end);
  }
  bool IsBeyond(const VEXCrvParam& param) const { return (param.GetParam() - _foot) * (_middle - _foot) < 0; }
  bool IsPassed() const { return _isPassed; } // else the ends of both borders belong together
  double GetAside(const VEXMathPoint& place) const { return ((place - _point) ^ _along).Norm(); }

private:
  VEXMathPoint _point;
  double _foot, _middle; // of the rim, nearest to the end and to the middle of the other
  bool _isPassed;
  VEXMathDirection _along; // of the border that is straighter there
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
    std::vector<RimEnd> ends;
    if (!other.IsClosed())
      ends = {{rim, other, 0}, {rim, other, 1}};
    const auto nearest = other.FindNearest(other.At(0));
    for (int i = 0; i <= 120; ++i) {
      const VEXCrvParam param = rim.GetParam(i / 120.0);
      const VEXMathPoint place = rim.curve->EvalPoint(param);
      nearest->SetPoint(place);
      double width = nearest->GetDistance();
      int passed = 0;
      for (const RimEnd& end : ends)
        if (end.IsBeyond(param) && end.IsPassed())
          ++passed;
        else if (end.IsBeyond(param))
          width = std::min(width, end.GetAside(place));
      if (width >= widest.width && (!passed || (passed == 2 && rim.IsClosed()))) // that is back beside the other
        widest = {width, side ? nearest->GetMathPoint() : place};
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
