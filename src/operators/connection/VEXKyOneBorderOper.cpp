/*
 * Measures how two borders meet, either by sampling one and measuring to the other or by a checker
 * that follows their merged curve. A run first drops the old samples, has the pair build its
 * merged curve, takes the way that the level asks for and removes the merged curve again. Sampling
 * leaves points, their parameters and the results of the distances, and the getters work out
 * means, shares and locations from these on demand. They therefore need a run at level 0 before
 * them.
 */
#include "VEXKyOneBorderOper.h"

#include <algorithm>

#include "VEXKyNearestPlace.h"
#include "VEXKySoftwareModifications.h"
#include "VEXScopeExit.h"
#include "VEXXHContext.h"

int VEXKyOneBorderOper::Run() {
  if (_configuration)
    _level = static_cast<short>(VEXKyGetLevel(_configuration, ModifOneBorder));
  _status = _errorCode = 0;
  _isSampled = false;
  ForgetSamples();
  if (!_pair || _level < 0)
    return 0;
  const bool isMerged = _pair->UpdateMergedCurve(_level) == 1;
  // Removes the merged curve however the run ends, so nothing may keep a pointer to it afterwards.
  const VEXScopeExit tidyUp([this] { _pair->RemoveMergedCurve(); });
  // The status is assigned only once the measurement returns, so one that breaks off leaves it at
  // 0.
  VEXXHContext::Run([&] { _status = _level > 0 ? RunChecker(isMerged) : MeasureDistances(isMerged); });
  return _status;
}

/// The curves of the pair when both run along their surfaces.
bool VEXKyOneBorderOper::TakeCurvesOnSurfaces() {
  // A curve counts only if it is a parameter curve on the very surface that the pair names for it.
  const auto on = [](VEXCurve* curve, const VEXSurface* surface) {
    const auto* line = dynamic_cast<VEXPCurve*>(curve);
    return line && line->GetSurface() == surface ? curve : nullptr;
  };
  _sampled = on(_pair->GetCurve1(), _pair->GetSurface1());
  _target = on(_pair->GetCurve2(), _pair->GetSurface2());
  return _sampled && _target;
}

// One curve on its surface is enough here, so the answer of TakeCurvesOnSurfaces is ignored and
// the other curve may go on as null. Sampling along the merged curve needs both.
int VEXKyOneBorderOper::RunChecker(bool isMerged) {
  ForgetReadings();
  TakeCurvesOnSurfaces();
  return isMerged && (_sampled || _target) &&
         Measure(*_pair, _sampled, _target, _configuration,
                 {.numberOfPoints = _numberOfPoints, .evaluation = _evaluation});
}

// Samples

namespace {

/// A part of a border. Beyond the seam of a closed one it begins anew.
struct Border {
  VEXCurve* curve;
  double start, end;
  // Parameters above the seam are set back by one turn. In a part from 8 to 12 of a border that
  // closes at 10 with a turn of 10, the ratio 0.75 gives 11 and so the parameter 1.
  double seam = VEXMathInfinite, turn = 0;

  VEXCrvParam GetParam(double ratio) const {
    const double t = (1 - ratio) * start + ratio * end;
    return curve->CreateParam(t > seam ? t - turn : t);
  }
  VEXMathPoint At(double ratio) const { return curve->EvalPoint(GetParam(ratio)); }
  // The middle is compared as well, because the ends of a closed border coincide too.
  bool IsPoint() const {
    const double near = VEXGetDefaultTolerance().GetSmallLength();
    return At(0).DistanceTo(At(1)) < near && At(0).DistanceTo(At(0.5)) < near;
  }
  bool IsClosed() const {
    const double near = VEXGetDefaultTolerance().GetResolution();
    return At(0).DistanceTo(At(1)) < near && At(0).DistanceTo(At(0.5)) > near;
  }
};

// The start may have the higher parameter when the border runs backwards; the order is kept as it
// is.
Border GetBorder1(const VEXKyPairOfCurves& pair) {
  VEXCrvParam start, end;
  pair.GetStartLimitCurve1(start);
  pair.GetEndLimitCurve1(end);
  return {pair.GetCurve1(), start.GetParam(), end.GetParam()};
}

Border GetBorder2(const VEXKyPairOfCurves& pair) {
  VEXCrvParam start, end;
  pair.GetStartLimitCurve2(start);
  pair.GetEndLimitCurve2(end);
  return {pair.GetCurve2(), start.GetParam(), end.GetParam()};
}

/// The part of a border that another one lies beside; null when it is a mere point. Beside a closed border it is the
/// whole: both ends of that have the same nearest point. So may both ends of an outline that lacks a side: an open
/// border reaches to where its own ends belong, too.
std::optional<Border> FindPartBeside(const Border& border, const Border& other) {
  if (other.IsClosed())
    return border;
  // One search serves for all points; find only moves its point before it reads the parameter.
  const auto nearest = VEXKyFindNearest(other.At(0), border.curve, border.GetParam(0), border.GetParam(1));
  const auto find = [&](const VEXMathPoint& point) {
    nearest->SetPoint(point);
    return nearest->GetParam().GetParam();
  };
  const double from = find(other.At(0)), to = find(other.At(1));
  Border part{border.curve, std::min(from, to), std::max(from, to)};
  if (border.IsClosed()) { // it has two ways from one to the other
    // The middle of the other border tells which way is meant. On a border from 0 to 10 with the
    // ends at 2 and 8, a middle at 5 keeps the part from 2 to 8. A middle at 9 makes it run from 8
    // to 12, over the seam and on to 2.
    const double middle = find(other.At(0.5));
    part.seam = std::max(border.start, border.end), part.turn = std::abs(border.end - border.start);
    if (middle < part.start || middle > part.end)
      part = {border.curve, part.end, part.start + part.turn, part.seam, part.turn};
  } else {
    // Each end of this border goes to its nearest point on the other one and from there back, and
    // the part grows to include where it lands. If the other's ends land at 4 and 6 but these come
    // back at 1 and 9, the part is 1 to 9.
    const auto across = VEXKyFindNearest(border.At(0), other.curve, other.GetParam(0), other.GetParam(1));
    for (const double end : {0.0, 1.0}) {
      across->SetPoint(border.At(end));
      const double back = find(across->GetMathPoint());
      part.start = std::min(part.start, back), part.end = std::max(part.end, back);
    }
  }
  if (part.IsPoint())
    return std::nullopt;
  // The part was sorted from low to high, so a border that runs backwards needs its direction
  // restored.
  if (border.start > border.end)
    std::swap(part.start, part.end);
  return part;
}

/// Of the first border; null when either has only a point beside the other.
std::optional<Border> FindFacingPart(const Border& first, const Border& second) {
  return FindPartBeside(second, first) ? FindPartBeside(first, second) : std::nullopt;
}

/// A merged curve, the way that one of its members runs.
Border GetWhole(VEXEdgeCurve* merged, const VEXCurve* member) {
  VEXCrvLimits limits;
  merged->GetLimits(limits);
  const double low = limits.GetLow().GetParam(), high = limits.GetHigh().GetParam();
  return merged->GetRelativeOrientation(member) < 0 ? Border{merged, high, low} : Border{merged, low, high};
}

} // namespace

/// Along the merged curve when both borders run on their surfaces there, else where they face each other.
bool VEXKyOneBorderOper::Sample(bool isMerged) {
  const int number = std::max(_numberOfPoints, 0);
  _samples = std::make_unique<VEXMathSetOfPointsND>(3, number);
  _params = std::make_unique<VEXSetOfCrvParams>(number);
  // The spacing below divides by the number less one, so two points are the least.
  if (number < 2)
    return false;
  VEXEdgeCurve* merged = nullptr;
  // If either curve isn't on its surface, the next branch replaces both with the plain curves of
  // the pair, and the parts that face each other are sampled instead.
  if (isMerged && TakeCurvesOnSurfaces())
    _pair->GetMergedCurve(merged);
  else if (!(_sampled = _pair->GetCurve1()) || !(_target = _pair->GetCurve2()))
    return false;
  const std::optional<Border> part =
      merged ? GetWhole(merged, _sampled) : FindFacingPart(GetBorder1(*_pair), GetBorder2(*_pair));
  if (!part)
    return false;
  for (int i = 0; i < number; ++i) {
    // Five points get the ratios 0, 0.25, 0.5, 0.75 and 1, so both ends are included.
    VEXCrvParam at = part->GetParam(i * (1.0 / (number - 1)));
    // The parameter still belongs to the merged curve and must be converted before the sampled
    // curve can be evaluated with it.
    if (merged)
      merged->GetParamOn(_sampled, at, at);
    _samples->AddPoint(_sampled->EvalPoint(at));
    _params->SetParam(i, at);
  }
  return true;
}

int VEXKyOneBorderOper::MeasureDistances(bool isMerged) {
  if (!Sample(isMerged))
    return 0;
  VEXEdge* edges[2];
  VEXFace* faces[2];
  short ways[2];
  VEXEdgeCurve* merged = nullptr;
  _pair->GetEdgeAndFace1(edges[0], faces[0]);
  _pair->GetEdgeAndFace2(edges[1], faces[1]);
  _pair->GetOrientationCrv1(ways[0]);
  _pair->GetOrientationCrv2(ways[1]);
  _pair->GetMergedCurve(merged);
  // The second border is the target, so its surface, orientation, edge and face go before those of
  // the first. Both calls must keep this order.
  if (!_distances)
    _distances = std::make_unique<VEXKyPtsToCrvDistOper>(_sampled->GetHome(), _target, _samples.get(), _sampled,
                                                         _params.get(), _pair->GetSurface2(), _pair->GetSurface1(),
                                                         ways[1], ways[0], edges[1], edges[0], faces[1], faces[0]);
  else
    _distances->SetDistOperParams(_target, _samples.get(), _sampled, _params.get(), _pair->GetSurface2(),
                                  _pair->GetSurface1(), ways[1], ways[0], edges[1], edges[0], faces[1], faces[0]);
  _distances->SetComputationLevel(_computationLevel);
  _distances->SetMergedCurve(merged);
  // Runs before the guard in Run removes the merged curve from the pair, so the distances don't
  // hold on to it.
  const VEXScopeExit forget([this] { _distances->SetMergedCurve(nullptr); });
  _isSampled = _distances->Run() == 1;
  if (!_isSampled)
    _errorCode = _distances->GetErrorCode();
  return _isSampled;
}

// Answers from the samples

double VEXKyOneBorderOper::GetMean(int coordinate) const {
  if (!_isSampled)
    return -1;
  // The table has three numbers for each point, the distance first and the angle second. The angle
  // of point 2 is thus at 3 * 2 + 1 = 7.
  const VEXMathSetOfPointsND& table = *GetResults()->GetDACArray();
  double sum = 0;
  for (int i = 0; i < table.GetNumberOfPoints(); ++i)
    sum += table.GetCoord()[3 * i + coordinate];
  return sum / table.GetNumberOfPoints();
}

namespace {

VEXMathPoint GetPoint(const VEXMathSetOfPointsND& points, int i) { return VEXMathPoint(points.GetCoord() + 3 * i); }

VEXMathVector GetStep(const VEXMathSetOfPointsND& points, int i) {
  return GetPoint(points, i + 1) - GetPoint(points, i);
}

/// How much of a border some points on it reach over: by the distance of its ends, of a closed one by length.
double GetShare(const Border& border, const VEXMathSetOfPointsND& points) {
  const int last = points.GetNumberOfPoints() - 1;
  if (!border.IsClosed())
    return GetPoint(points, last).DistanceTo(GetPoint(points, 0)) / border.At(1).DistanceTo(border.At(0));
  double reached = 0, whole = 0;
  for (int i = 0; i < last; ++i) {
    reached += GetStep(points, i).Norm();
    whole += border.At(double(i) / last).DistanceTo(border.At(double(i + 1) / last));
  }
  return reached / whole;
}

} // namespace

bool VEXKyOneBorderOper::HasProjections() const {
  const int number = _distances ? _samples->GetNumberOfPoints() : 0;
  return number >= 2 && GetResults()->GetProjectedSetOfPoints()->GetNumberOfPoints() >= number;
}

// Compares each step between neighbouring samples with the step between their projections and
// takes the mean of the angles. It answers -1 before any distances were set up, but 0 when
// projections are lacking.
double VEXKyOneBorderOper::GetMeanBorderDirectionDifference() const {
  if (!_distances)
    return -1;
  if (!HasProjections())
    return 0;
  const int number = _samples->GetNumberOfPoints();
  const VEXMathSetOfPointsND& projected = *GetResults()->GetProjectedSetOfPoints();
  double sum = 0;
  for (int i = 0; i < number - 1; ++i)
    sum += GetStep(*_samples, i).GetAngleTo(GetStep(projected, i));
  return sum / (number - 1) * VEXRadianToDegree;
}

// The samples lie on the first border and their projections on the second, so each set is held
// against its own. A border of length 2 wholly beside a straight one of 10 has the shares 1 and
// 0.2, and the answer is 1.
double VEXKyOneBorderOper::GetOverlappingRate() const {
  if (!HasProjections())
    return -1;
  return std::max(GetShare(GetBorder1(*_pair), *_samples),
                  GetShare(GetBorder2(*_pair), *GetResults()->GetProjectedSetOfPoints()));
}

// The index picks the same position in both sets, as each sample has its projection there. Without
// measured distances the arrays of the caller stay untouched.
void VEXKyOneBorderOper::GetLocation(int (VEXKyCCKResults::*index)() const, double* onFirst, double* onSecond) const {
  if (!_isSampled)
    return;
  const int i = (GetResults()->*index)();
  GetPoint(*_samples, i).GetCoord(onFirst);
  GetPoint(*GetResults()->GetProjectedSetOfPoints(), i).GetCoord(onSecond);
}

void VEXKyOneBorderOper::GetDistanceMinLocation(double* onFirst, double* onSecond) const {
  GetLocation(&VEXKyCCKResults::GetIndexDistanceMin, onFirst, onSecond);
}
void VEXKyOneBorderOper::GetDistanceMaxLocation(double* onFirst, double* onSecond) const {
  GetLocation(&VEXKyCCKResults::GetIndexDistanceMax, onFirst, onSecond);
}
void VEXKyOneBorderOper::GetAngleMinLocation(double* onFirst, double* onSecond) const {
  GetLocation(&VEXKyCCKResults::GetIndexAngleMin, onFirst, onSecond);
}
void VEXKyOneBorderOper::GetAngleMaxLocation(double* onFirst, double* onSecond) const {
  GetLocation(&VEXKyCCKResults::GetIndexAngleMax, onFirst, onSecond);
}
void VEXKyOneBorderOper::GetCurvatureMinLocation(double* onFirst, double* onSecond) const {
  GetLocation(&VEXKyCCKResults::GetIndexCurvatureMin, onFirst, onSecond);
}
void VEXKyOneBorderOper::GetCurvatureMaxLocation(double* onFirst, double* onSecond) const {
  GetLocation(&VEXKyCCKResults::GetIndexCurvatureMax, onFirst, onSecond);
}
