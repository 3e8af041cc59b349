/*
 * Measures how samples lie against a target curve and, where both curves border surfaces, the
 * angle, the difference in curvature and the overlap there. Run wraps Measure, which finds the
 * foot of each sample with ComputeDistance, builds a regular Border from it and passes that to
 * ComputeAngle, ComputeCurvature and ComputeOverlap. Results are stored in the order of the
 * samples, followed by the indexes of the extremes. The search object _nearest belongs to the
 * target curve, so Retarget has to run when the curves change.
 */
#include "VEXKyPtsToCrvDistOper.h"

#include "VEXKyTopologicalContext.h"
#include "VEXLocalAnalysis.h"
#include "VEXProjection.h"
#include "VEXXHContext.h"

// Inputs

VEXKyPtsToCrvDistOper::VEXKyPtsToCrvDistOper(VEXGeoFactory* factory, VEXCurve* target, VEXMathSetOfPointsND* samples,
                                             VEXCurve* sampled, VEXSetOfCrvParams* sampledParams,
                                             VEXSurface* targetSurface, VEXSurface* sampledSurface,
                                             short targetOrientation, short sampledOrientation, VEXEdge* targetEdge,
                                             VEXEdge* sampledEdge, VEXFace* targetFace, VEXFace* sampledFace)
    : _factory(factory), _target{target, targetSurface, targetOrientation, targetEdge, targetFace},
      _sampled{sampled, sampledSurface, sampledOrientation, sampledEdge, sampledFace}, _samples(samples),
      _params(sampledParams) {
  Retarget();
}

void VEXKyPtsToCrvDistOper::SetDistOperParams(VEXCurve* target, VEXMathSetOfPointsND* samples, VEXCurve* sampled,
                                              VEXSetOfCrvParams* sampledParams, VEXSurface* targetSurface,
                                              VEXSurface* sampledSurface, short targetOrientation,
                                              short sampledOrientation, VEXEdge* targetEdge, VEXEdge* sampledEdge,
                                              VEXFace* targetFace, VEXFace* sampledFace) {
  // Compared before the sides are overwritten. If both curves are the same, the search object and
  // the relative orientation are kept, whatever else changes.
  const bool sameCurves = target == _target.curve && sampled == _sampled.curve;
  _target = {target, targetSurface, targetOrientation, targetEdge, targetFace};
  _sampled = {sampled, sampledSurface, sampledOrientation, sampledEdge, sampledFace};
  _samples = samples;
  _params = sampledParams;
  // Dropped even when the curves stay the same; without a merged curve, feet come from the search.
  _merged = nullptr;
  _errorCode = 0;
  if (!sameCurves)
    Retarget();
}

void VEXKyPtsToCrvDistOper::Retarget() {
  // Reset first, so that a missing target or a failed creation leaves null, to which Search
  // answers false.
  _nearest.reset();
  VEXXHContext::Run([this] {
    if (!_target.curve)
      return;
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    // The point is a mere start value, as Search sets another before each run.
    std::unique_ptr<VEXDistanceMinPtCrv> made(
        VEXCreateDistanceMin(_factory, configuration, VEXMathO, _target.curve, 1));
    VEXCrvLimits limits;
    _target.curve->GetLimits(limits);
    made->SetLimits(limits);
    // Handed over last, so that a failure in between leaves no search object without limits.
    _nearest = std::move(made);
  });
  // This has to follow the creation above, because finding the orientation already searches for
  // feet.
  if (_target.surface && _sampled.surface && _target.curve && _sampled.curve)
    _relativeOrientation = GetRelativeSurfaceOrientation();
}

/// Told by the first sample where both curves have a direction.
int VEXKyPtsToCrvDistOper::GetRelativeSurfaceOrientation() {
  const int number = _samples && _params ? std::min(_samples->GetNumberOfPoints(), _params->GetSize()) : 0;
  constexpr double still = 1e-20; // a squared speed; long ranges of parameters make slow curves
  for (int i = 0; i < number; ++i) {
    // Stays zero when no foot is found, so that the test below goes on to the next sample.
    VEXMathVector onTarget;
    VEXXHContext::Run([&] {
      if (Foot foot; Search(GetSample(i), nullptr, foot))
        onTarget = _target.orientation * _target.curve->EvalFirstDeriv(foot.param);
    });
    const VEXMathVector onSampled = _sampled.orientation * _sampled.curve->EvalFirstDeriv(_params->GetParam(i));
    // Neighbouring faces of a consistently oriented shell run along their common border in
    // opposite ways. Tangents (1, 0, 0) and (-1, 0, 0) give the product -1 and so 1, for which
    // ComputeAngle leaves the target normal as it is.
    if (onSampled.SquareNorm() > still && onTarget.SquareNorm() > still)
      return onSampled * onTarget <= 0;
  }
  return 1;
}

VEXMathPoint VEXKyPtsToCrvDistOper::GetSample(int i) const {
  VEXMathPoint point;
  _samples->GetPoint(i, point);
  return point;
}

const VEXTolerance& VEXKyPtsToCrvDistOper::GetTolerance() const {
  return _factory ? _factory->GetToleranceObject() : VEXGetDefaultTolerance();
}

// Distances

bool VEXKyPtsToCrvDistOper::Search(const VEXMathPoint& point, const VEXCrvParam* start, Foot& foot) {
  if (!_nearest)
    return false;
  if (start)
    _nearest->SetPoint(point, *start);
  else
    _nearest->SetPoint(point);
  _nearest->Run();
  foot = {_nearest->GetParam(), _nearest->GetMathPoint(), _nearest->GetDistance()};
  return true;
}

bool VEXKyPtsToCrvDistOper::FollowMergedCurve(int i, Foot& foot) const {
  VEXCrvParam shared;
  // Goes from the parameter on the sampled curve to the one shared in the merged curve, and from
  // there to the target. No minimum is searched, so the foot is the matching point and need not be
  // the nearest.
  if (!_merged || !_sampled.curve || !_params || !_merged->GetParamFrom(_sampled.curve, _params->GetParam(i), shared) ||
      !_merged->GetParamOn(_target.curve, shared, foot.param))
    return false;
  foot.point = _target.curve->EvalPoint(foot.param);
  foot.distance = foot.point.DistanceTo(GetSample(i));
  return true;
}

bool VEXKyPtsToCrvDistOper::ComputeDistance(int i, const VEXCrvParam* previous, Foot& foot) {
  // The merged curve has precedence and the search is the way out. The previous foot serves as a
  // start only in iterative mode.
  if (!FollowMergedCurve(i, foot) && !Search(GetSample(i), _iterative ? previous : nullptr, foot))
    return false;
  // Only the number becomes 0; the foot keeps its point, which is still used for the gap vector.
  if (foot.distance < GetTolerance().GetResolution())
    foot.distance = 0;
  return true;
}

// Surfaces on both sides of the border

namespace {

/// A place on a surface, with the derivatives there.
struct PlaceOnSurface {
  VEXSurface* surface = nullptr;
  VEXSurParam param;
  VEXMathVector du, dv;

  void Evaluate() { surface->EvalFirstDeriv(param, du, dv); }
  // Not normalized: its length shrinks to zero where a derivative vanishes or both are parallel,
  // which GetRegularBorder tests.
  VEXMathVector GetNormal() const { return du ^ dv; }
  bool IsSingular(double length) const { return du.Norm() < length || dv.Norm() < length; }
  void ShiftFromSingularity(const VEXFace*, double resolution);
  double GetCurvatureAcross(const VEXMathVector& border) const;
};

/// A small step from a value towards the middle of its range.
double StepInwards(double value, double low, double high, double most) {
  // Half the range bounds the step, so it cannot leave the range. With at most 0.005, a value of
  // 10 in 0 to 10 becomes 9.995; in a range of 0 to 0.004 the step is only 0.002.
  const double step = std::min((high - low) / 2, most);
  return value - low < high - value ? value + step : value - step;
}

/// Off a pole, where one derivative vanishes, along the other.
void PlaceOnSurface::ShiftFromSingularity(const VEXFace* face, double resolution) {
  if (!IsSingular(resolution))
    return;
  VEXSurLimits limits;
  // The limits of the face are preferred, so that the step stays within them; those of the surface
  // serve when there is no face or its limits fail.
  if (!face || !VEXXHContext::Run([&] { face->GetLimits(limits); }))
    surface->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  double u = param.GetU(), v = param.GetV();
  if (const auto* revolution = dynamic_cast<const VEXRevolution*>(surface)) {
    VEXCrvLimits profile;
    revolution->GetCurveLimits(profile);
    // On a revolution v runs along the profile, so the limits of the profile bound the step if
    // they contain v.
    if (profile.IsContaining({v, 0, 0}))
      profile.GetExtremities(vLow, vHigh);
  }
  // Where du vanishes, a change of u does not move the point, so only v leads away from the pole,
  // and the other way round.
  if (du.Norm() < resolution)
    v = StepInwards(v, vLow, vHigh, 5 * resolution);
  else
    u = StepInwards(u, uLow, uHigh, 5 * resolution);
  param = surface->CreateParam(u, v);
  Evaluate();
}

double PlaceOnSurface::GetCurvatureAcross(const VEXMathVector& border) const {
  const VEXLocalAnalysis2D analysis(surface, param);
  double e, f, g;
  analysis.GetFirstForm(e, f, g);
  const VEXMathVector across = GetNormal() ^ border;
  const double a = across * du, b = across * dv;
  // These are the components of the direction across the border in du and dv, up to a common
  // factor that does not change a normal curvature. With du = (2, 0, 0), dv = (0, 1, 0) and across
  // = (1, 0, 0), e = 4, f = 0, g = 1 and a = 2, b = 0 give (2, 0), which is along du.
  return analysis.GetNormalCurvature(g * a - f * b, e * b - f * a);
}

/// The surface parameter of a point of a border; false when the border is no curve on a surface.
bool GetParamOnSurface(VEXCurve* border, const VEXSurface* surface, VEXCrvParam at, VEXSurParam& on) {
  const auto* curve = dynamic_cast<const VEXPCurve*>(border);
  if (const auto* several = dynamic_cast<const VEXEdgeCurve*>(border)) {
    // The curve on this very surface is preferred; failing that, the next one is taken if it is a
    // curve on a surface.
    curve = several->GetCurveOn(surface);
    if (!curve)
      curve = dynamic_cast<const VEXPCurve*>(several->GetNext());
    // The parameter belongs to the edge curve and must be converted before the single curve is
    // evaluated with it.
    if (curve)
      several->GetParamOn(curve, at, at);
  }
  if (curve)
    curve->EvalParam(at, on);
  return curve != nullptr;
}

} // namespace

struct VEXKyPtsToCrvDistOper::Border {
  PlaceOnSurface sampled, target;
  VEXMathVector tangent;
};

bool VEXKyPtsToCrvDistOper::GetBorder(int i, const Foot& foot, Border& border) const {
  border.sampled.surface = _sampled.surface;
  border.target.surface = _target.surface;
  if (!GetParamOnSurface(_sampled.curve, _sampled.surface, _params->GetParam(i), border.sampled.param) ||
      !GetParamOnSurface(_target.curve, _target.surface, foot.param, border.target.param))
    return false;
  border.tangent = _sampled.curve->EvalFirstDeriv(_params->GetParam(i));
  border.sampled.Evaluate();
  border.target.Evaluate();
  return true;
}

bool VEXKyPtsToCrvDistOper::GetRegularBorder(int i, const Foot& foot, Border& border) {
  if (!GetBorder(i, foot, border))
    return false;
  const VEXTolerance& tolerance = GetTolerance();
  // A step off the pole on the same surface is tried first, as it stays closest to the sample.
  border.sampled.ShiftFromSingularity(_sampled.face, tolerance.GetResolution());
  border.target.ShiftFromSingularity(_target.face, tolerance.GetResolution());
  // The normal is a product of two derivatives, so it is compared with a squared length: a
  // tolerance of 0.001 gives 0.000001.
  const double shortest = tolerance.GetLengthTolerance() * tolerance.GetLengthTolerance();
  const bool isRegular = border.sampled.GetNormal().Norm() > shortest && border.target.GetNormal().Norm() > shortest &&
                         border.tangent.SquareNorm() > tolerance.GetSquaredLengthTolerance();
  // With a neighbour, angle and curvature are taken at that other sample, while the distance
  // remains that of sample i.
  return isRegular || GetNeighbour(i, border);
}

bool VEXKyPtsToCrvDistOper::GetNeighbour(int i, Border& border) {
  // Walks towards the farther end, where more samples are left: of 10 samples, number 3 looks up
  // to 9 and number 7 down to 0.
  const int number = _samples->GetNumberOfPoints(), step = 2 * i < number ? 1 : -1;
  const double shortest = GetTolerance().GetLengthTolerance();
  for (int j = i + step; j >= 0 && j < number; j += step) {
    Foot foot;
    bool found = false;
    VEXXHContext::Run([&] { found = Search(GetSample(j), nullptr, foot) && GetBorder(j, foot, border); });
    if (!found)
      continue;
    // Code 1 stands for trouble on the sampled side, 2 for the target side. The walk goes on after
    // either, and the code remains set.
    if (border.sampled.IsSingular(shortest) || border.tangent.SquareNorm() == 0)
      _errorCode = 1;
    else if (border.target.IsSingular(shortest))
      _errorCode = 2;
    else
      return true;
  }
  return false;
}

double VEXKyPtsToCrvDistOper::ComputeAngle(const Border& border, VEXMathVector& normal) const {
  // Curves that run the same way mean surfaces of opposed orientation, so the target normal is
  // turned before comparing.
  const VEXMathVector reference = border.target.GetNormal() * (_relativeOrientation ? 1 : -1);
  normal = border.sampled.GetNormal();
  double angle = normal.GetAngleTo(reference, border.tangent * _sampled.orientation);
  // Brings the angle into the half turn on either side of zero: 350 degrees become -10, reported
  // as 10 with the normal turned round.
  if (angle > VEXPI)
    angle -= VEX2PI;
  if (angle < 0)
    normal = -normal;
  normal.Normalize();
  const double degrees = std::abs(angle) * VEXRadianToDegree;
  return degrees < 0.005 ? 0 : degrees;
}

/// In percent of the mean of both. What bends less than the surfaces are large is flat.
double VEXKyPtsToCrvDistOper::ComputeCurvature(const Border& border, double size, VEXMathVector& normal) const {
  const double least = GetTolerance().GetComparisonTolerance();
  const auto curvatureOf = [&](const PlaceOnSurface& place) {
    const double curvature = place.GetCurvatureAcross(border.tangent), amount = std::abs(curvature);
    // A radius of more than 100 sizes counts as flat: for a size of 10, a radius of 2000 gives 0
    // and one of 500 is kept. A size of 0 switches this test off.
    return amount < least || (size > 0 && 1 / amount > 100 * size) ? 0 : curvature;
  };
  normal = border.sampled.GetNormal();
  const double onSampled = curvatureOf(border.sampled);
  // The sign of a curvature depends on its normal, so that of the target is reversed when the two
  // normals are opposed.
  const double onTarget = curvatureOf(border.target) * (normal * border.target.GetNormal() < 0 ? -1 : 1);
  if (onSampled < onTarget)
    normal = -normal;
  normal.Normalize();
  const double mean = (std::abs(onSampled) + std::abs(onTarget)) / 2;
  // Curvatures of 0.01 and 0.03 have the mean 0.02 and give 100 percent; one flat side gives about
  // 200. The tiny addend keeps two flat sides from dividing zero by zero.
  const double percent = 100 * std::abs(onTarget - onSampled) / (mean + 10 / VEXMathInfinite);
  return percent < 0.005 ? 0 : percent;
}

double VEXKyPtsToCrvDistOper::GetSurfaceMaximumSize() const {
  if (!_target.surface || !_sampled.surface)
    return 0;
  // Remains 0 when neither surface has a usable box.
  double largest = 0;
  for (const VEXSurface* surface : {_sampled.surface, _target.surface}) {
    VEXMathBox box;
    if (!VEXXHContext::Run([&] { surface->GetBoundingBox(box); }) || box.IsEmpty())
      continue;
    const VEXMathPoint high = box.GetHigh();
    if (std::max({high.x, high.y, high.z}) >= GetTolerance().GetModelSize())
      continue; // unlimited
    const VEXMathVector extent = high - box.GetLow();
    largest = std::max({largest, extent.x, extent.y, extent.z});
  }
  return largest;
}

// Overlaps

int VEXKyPtsToCrvDistOper::ComputeOverlap(int i, const Foot& foot, const Border& border) const {
  // A gap of 0.2 lets the projection reach to just below 1. For a distance of 0 the bound is 0 as
  // well, and no projection lies below it, so touching curves do not overlap.
  const double bound = 5 * foot.distance;
  // Checked both ways, as either face may reach over the other: the sample against the target
  // face, then the foot against the sampled one.
  return DoesPointProjectOnFace(GetSample(i), _target, border.sampled.GetNormal(), bound) ||
         DoesPointProjectOnFace(foot.point, _sampled, border.target.GetNormal(), bound);
}

/// Whether a point lies over a face; over the border that is being checked does not count.
int VEXKyPtsToCrvDistOper::DoesPointProjectOnFace(const VEXMathPoint& point, const Side& side,
                                                  const VEXMathVector& along, double bound) const {
  if (!side.face)
    return 0;
  int hit = 0;
  VEXXHContext::Run([&] {
    const VEXKyTopologicalContext context;
    const VEXMathDirection direction(along);
    const std::unique_ptr<VEXProjection> projection(
        VEXCreateProjection(_factory, context.GetSoftwareConfiguration(), point, side.surface, &direction, 1));
    projection->SetMode(1);
    projection->Run();
    if (projection->GetNumberOfSolutions() == 0 || projection->GetDistance() >= bound)
      return;
    VEXSurParam param;
    projection->GetParam(1, param); // the nearest
    VEXCell* reached = nullptr;
    const int position = VEXTopologicalOperator::CalculatePosition(param, side.face, &reached);
    // Zero or less lies in the face or on its edges. The edge of this side is excluded, since a
    // point projecting just onto it lies beside the face.
    hit = position <= 0 && !(reached && reached == side.edge);
  });
  return hit;
}

// The run

namespace {

/// The smallest and the largest of some values, the first of equal ones.
struct Extremes {
  // Starting high at 0 is enough because the values added are never negative; if all are 0, its
  // index stays 0.
  double low = VEXMathInfinite, high = 0;
  int lowAt = 0, highAt = 0;
  void Add(int i, double value) {
    if (value > high)
      high = value, highAt = i;
    if (value < low)
      low = value, lowAt = i;
  }
};

} // namespace

int VEXKyPtsToCrvDistOper::Run() {
  // Stays 0 if Measure does not come to its end within the context.
  int done = 0;
  VEXXHContext::Run([&] { done = Measure(); });
  return done;
}

int VEXKyPtsToCrvDistOper::Measure() {
  _results.Reset();
  _errorCode = 0;
  // Samples alone can be measured for distance, but a sampled curve requires both surfaces.
  if (!_samples || (_sampled.curve && !(_target.surface && _sampled.surface)))
    return 0;
  const int number = _samples->GetNumberOfPoints();
  const bool withGaps = (_level == Gaps || _level == Overlaps) && _sampled.curve && _params;
  // Parameters are read by the number of the sample, so there must be one for each.
  if ((withGaps || (_merged && _params)) && number > 0 && _params->GetSize() != number)
    return 0;

  Extremes distances, angles, curvatures;
  const double size = withGaps ? GetSurfaceMaximumSize() : 0;
  Foot foot;
  for (int i = 0; i < number; ++i) {
    // A copy is needed, because the search writes the new foot while this one is its start.
    const VEXCrvParam previous = foot.param;
    if (!ComputeDistance(i, i > 0 ? &previous : nullptr, foot))
      return 0;
    distances.Add(i, foot.distance);
    auto gap = std::make_unique<VEXMathVector>(foot.point - GetSample(i));
    gap->Normalize();

    double angle = 0, curvature = 0;
    std::unique_ptr<VEXMathVector> normal, sense;
    if (withGaps) {
      Border border;
      // What earlier samples have added stays in _results, so callers have to look at the return
      // value.
      if (!GetRegularBorder(i, foot, border))
        return 0;
      normal = std::make_unique<VEXMathVector>();
      sense = std::make_unique<VEXMathVector>();
      angles.Add(i, angle = ComputeAngle(border, *normal));
      curvatures.Add(i, curvature = ComputeCurvature(border, size, *sense));
      if (_level == Overlaps)
        _results.AddOverlappingResult(ComputeOverlap(i, foot, border));
    }
    // Without gaps, angle and curvature go in as 0 and their vectors as null, which keeps one
    // entry for each sample.
    _results.AddDACResults(foot.distance, angle, curvature);
    _results.AddDACVectors(gap.release(), normal.release(), sense.release());
    double projected[3];
    foot.point.GetCoord(projected);
    _results.AddProjectedPoint(projected);
  }
  _results.SetIndexDistanceMin(distances.lowAt);
  _results.SetIndexDistanceMax(distances.highAt);
  _results.SetIndexAngleMin(angles.lowAt);
  _results.SetIndexAngleMax(angles.highAt);
  _results.SetIndexCurvatureMin(curvatures.lowAt);
  _results.SetIndexCurvatureMax(curvatures.highAt);
  return 1;
}
