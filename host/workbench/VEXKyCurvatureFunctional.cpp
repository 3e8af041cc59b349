/*
 * Measures curvature or radius along a curve and hands it out as base points, end points and
 * signs. ComputeAnalysis has Discretize fill _samples through Evaluate, with an extra sample put
 * in by FindTurn where the side changes, then walks them to get signs, extremes and colours.
 * Lengths, ratios and parameters are derived from the same samples on demand, so the getters speak
 * of the last analysis. Run way, wire and the side taken over by GoOnFrom are read during the
 * analysis and have to be set before it. GetPositiveSideAtEnd gives what GoOnFrom of the next
 * curve takes.
 */
#include "VEXKyCurvatureFunctional.h"

#include <ranges>

#include "VEXMassProperties1D.h"
#include "VEXPGMStaticGlobalRatio.h"

VEXSoftwareModification ModifCurvatureComputation(VEXGuid("{B44C9E65-7CA7-422A-BA80-126419F5A78D}"), 2);

namespace {
constexpr double Straight = 1e-9; // curvatures below are rounding errors
}

// A curvature of 0.02 gives 0.02, or 50 as a radius. A turn gives 0 either way, so its end point
// falls on its base point, whatever small curvature is left in it.
double VEXKyCurvatureFunctional::Sample::GetValue(bool radius) const {
  return isTurn ? 0 : !radius ? curvature : curvature > 0 ? 1 / curvature : VEXMathInfinite;
}

VEXKyCurvatureFunctional::VEXKyCurvatureFunctional(VEXCurve* curve, const VEXCrvLimits& limits,
                                                   const VEXKyCurvatureParameters& settings,
                                                   const VEXMathPlane* plane) {
  SetCurve(curve, limits, settings, plane);
}

void VEXKyCurvatureFunctional::SetCurve(VEXCurve* curve, const VEXCrvLimits& limits,
                                        const VEXKyCurvatureParameters& settings, const VEXMathPlane* plane) {
  _curve = curve;
  _limits = limits;
  _settings = settings;
  SetProjectionPlane(plane);
  _samples.clear();
}

// The wire is dropped unless it has several edges. Ratios stay empty then, and GetParticulars
// falls back to lengths or parameters.
void VEXKyCurvatureFunctional::SetWireBody(VEXBody* wire, long edges) { _wire = edges > 1 ? wire : nullptr; }

void VEXKyCurvatureFunctional::SetProjectionPlane(const VEXMathPlane* plane) {
  if (plane) {
    _plane = *plane;
    _normal = plane->GetNormal();
  } else
    _plane.reset();
}

void VEXKyCurvatureFunctional::SetSoftwareConfiguration(VEXSoftwareConfiguration* configuration) {
  _configuration = configuration;
  if (configuration)
    configuration->AddModification(ModifCurvatureComputation);
}

// Gives a sample without direction, without curvature or with both. Callers have to look at
// hasDirection first: without it the tangent is null.
VEXKyCurvatureFunctional::Sample VEXKyCurvatureFunctional::Evaluate(double parameter) const {
  VEXCrvEvalResult result;
  _curve->Eval(_curve->CreateParam(parameter), EvalUpToSecondDerivative, result);
  VEXMathVector first = result.first, second = result.second;
  // Taking away what goes along the normal leaves the derivatives of the projected curve. The
  // point isn't projected: teeth stand on the curve itself.
  if (_plane) {
    first -= _normal * (first * _normal);
    second -= _normal * (second * _normal);
  }
  Sample sample{.parameter = parameter, .point = result.point};
  double low = 0, high = 0;
  _limits.GetExtremities(low, high);
  const double pace = first.Norm();
  // At this pace the whole range would cover next to no length. Dividing by it would make a
  // direction out of rounding errors.
  if (pace * std::abs(high - low) < VEXGetDefaultTolerance().GetSmallLength())
    return sample;
  sample.hasDirection = true;
  sample.tangent = first / pace;
  // Only what goes across the tangent bends the curve, and dividing by the squared pace makes it
  // independent of the parameter. On a circle of radius 50 run by its angle, the pace is 50 and
  // the second derivative 50, so this is 50 / 2500 = 0.02.
  const VEXMathVector bend = (second - sample.tangent * (second * sample.tangent)) / (pace * pace);
  const double curvature = bend.Norm();
  // The curvature stays exactly 0 and away stays null. Others rely on this when they compare with
  // 0 to find straight samples.
  if (curvature < Straight)
    return sample;
  sample.curvature = curvature;
  // The bend points to the centre of curvature, hence the minus.
  sample.away = bend / -curvature;
  return sample;
}

namespace {

/// Some direction across another one.
VEXMathVector Across(const VEXMathVector& tangent, const std::optional<VEXMathPlane>& plane) {
  // With a plane the tangent lies in it, and the product with its normal can't vanish. Without
  // one, a tangent along z would give nothing, and x stands in for z.
  VEXMathVector across = tangent ^ (plane ? VEXMathVector(plane->GetNormal()) : VEXMathVector(0, 0, 1));
  if (across.SquareNorm() < 1e-6)
    across = tangent ^ VEXMathVector(1, 0, 0);
  return across.Normalize();
}

} // namespace

// Needs a number of at least 2, since the spacing divides by one less. Afterwards the samples are
// in the order of the run, so backward their parameters fall.
void VEXKyCurvatureFunctional::Discretize(int number) {
  double from = 0, to = 0;
  _limits.GetExtremities(from, to);
  if (_runWay == VEXKyCurvatureBackward)
    std::swap(from, to);
  _samples.clear();
  _samples.reserve(static_cast<std::size_t>(number) + 8); // with turns
  // From 0 to 1, five samples stand at 0, 0.25, 0.5, 0.75 and 1. The last one takes the limit
  // itself, which rounding could miss.
  for (int i = 0; i < number; ++i)
    if (const Sample sample = Evaluate(i == number - 1 ? to : from + (to - from) * i / (number - 1));
        sample.hasDirection)
      _samples.push_back(sample);
  if (_samples.empty() || IsAllButAPoint())
    return _samples.clear();
  // Straight samples look where their neighbours do.
  const auto bent = std::find_if(_samples.begin(), _samples.end(), [](const Sample& s) { return s.curvature > 0; });
  // Straight samples at the start have no neighbour before them, so they look where the first bent
  // one does. When all are straight, any direction across will do.
  VEXMathVector away = bent != _samples.end() ? bent->away : Across(_samples.front().tangent, _plane);
  // This has to come before the search for turns: a null side would hide a change across a
  // straight stretch. With left, straight, right, the middle one becomes left, and the change is
  // found between it and the last.
  for (Sample& sample : _samples)
    away = sample.curvature > 0 ? sample.away : sample.away = away;

  // After an insertion the index moves on twice, past the turn and the sample behind it, so that
  // the turn itself is never compared.
  for (std::size_t i = 1; i < _samples.size(); ++i)
    if (_samples[i - 1].GetSide() * _samples[i].GetSide() < 0)
      if (const std::optional<Sample> turn = FindTurn(_samples[i - 1], _samples[i]))
        _samples.insert(_samples.begin() + static_cast<std::ptrdiff_t>(i++), *turn);
}

const VEXTolerance& VEXKyCurvatureFunctional::GetTolerance() const {
  const VEXGeoFactory* part = _curve->GetHome();
  return part ? part->GetToleranceObject() : VEXGetDefaultTolerance();
}

// Distances alone would drop a closed curve whose two samples both stand at its start, so the
// length has to be short as well. It is only measured when no sample is away.
bool VEXKyCurvatureFunctional::IsAllButAPoint() const {
  const double least = GetTolerance().GetLengthTolerance();
  const auto isAway = [&](const Sample& sample) { return sample.point.DistanceTo(_samples.front().point) >= least; };
  return std::none_of(_samples.begin(), _samples.end(), isAway) && GetCurvLength() < least;
}

/// Between two samples that look to opposite sides, nearer to the one that bends less; an end that stays counts half
/// each time, so that both move. A curve in space may come from one to the other without a turn, and so may one that
/// stops on its way.
std::optional<VEXKyCurvatureFunctional::Sample> VEXKyCurvatureFunctional::FindTurn(Sample before, Sample after) const {
  // Relative to the ends, so that the search stops equally early on large and on small curves.
  const double nothing = 1e-7 * std::max(before.curvature, after.curvature);
  double weightBefore = before.curvature, weightAfter = after.curvature;
  for (int last = 0; weightBefore + weightAfter > 0;) {
    // Guesses where the curvature would pass 0 if it changed evenly: with 1 before and 3 after, at
    // a quarter of the way. A straight end weighs 0, so the guess falls on that end and the search
    // stops there.
    const double share = weightBefore / (weightBefore + weightAfter);
    const double parameter = before.parameter + (after.parameter - before.parameter) * share;
    // No number is left between the two, or one of them is straight: the one that bends less
    // becomes the turn.
    if (parameter == before.parameter || parameter == after.parameter) {
      before = after.curvature < before.curvature ? after : before;
      break;
    }
    Sample between = Evaluate(parameter);
    if (!between.hasDirection)
      return std::nullopt;
    if (between.curvature <= nothing) {
      before = between;
      break;
    }
    // The side changes in the first part, so the later end moves here. If it moved last time too,
    // the weight of the earlier end is halved, say from 4 to 2, which draws the next guess towards
    // that end.
    if (before.GetSide() * between.GetSide() < 0) {
      after = between;
      weightAfter = between.curvature;
      weightBefore /= std::exchange(last, 1) == 1 ? 2 : 1;
    } else if (between.GetSide() * after.GetSide() < 0) {
      before = between;
      weightBefore = between.curvature;
      weightAfter /= std::exchange(last, -1) == -1 ? 2 : 1;
    } else
      return std::nullopt;
  }
  // Marked on a copy: the sample that it came from stays in the list as an ordinary one.
  before.isTurn = true;
  return before;
}

// Compares the first sign before and after, on the samples that are there. Nothing is analysed
// again, and without samples the answer is false.
bool VEXKyCurvatureFunctional::GoOnFrom(const VEXMathVector& positiveSide) {
  const int former = GetFirstSign();
  _positiveSideBefore = positiveSide;
  return GetFirstSign() != former;
}

// What bends less than the resolution is straight, and looks to any side.

int VEXKyCurvatureFunctional::GetFirstSign() const {
  // The first sample that clearly bends decides, and turns passed on the way are taken back. If it
  // should be positive and stands behind one turn, the start gets -1. A null side before gives a
  // product of 0, which doesn't count as opposite.
  int turned = 1; // since the start
  for (const Sample& sample : _samples)
    if (sample.isTurn)
      turned = -turned;
    else if (sample.curvature > GetTolerance().GetResolution(2))
      return sample.GetSide() * _positiveSideBefore * int{_runWay} < 0 ? -turned : turned;
  return 1;
}

VEXMathVector VEXKyCurvatureFunctional::GetPositiveSideAtEnd() const {
  // Goes back from the sign that the last analysis ended with, undoing each turn. When GoOnFrom
  // has returned true, the analysis has to run again before this fits. Tangents follow the rising
  // parameter, so the run way turns the side round for a backward run.
  int sign = _lastSign;
  for (const Sample& sample : std::views::reverse(_samples))
    if (sample.isTurn)
      sign = -sign;
    else if (sample.curvature > GetTolerance().GetResolution(2))
      return sample.GetSide() * (int{_runWay} * sign);
  return _positiveSideBefore;
}

const VEXRawColldouble& VEXKyCurvatureFunctional::GetParamDiscret() const {
  if (_parameters.Size() == 0)
    for (const Sample& sample : _samples)
      _parameters.Append(sample.parameter);
  return _parameters;
}

const VEXRawColldouble& VEXKyCurvatureFunctional::GetCurvAbscissaDiscret() const {
  if (_abscissas.Size() > 0)
    return _abscissas;
  const VEXMassProperties1D lengths(_curve, _configuration);
  double length = 0, from = 0, high = 0;
  _limits.GetExtremities(from, high);
  if (_runWay == VEXKyCurvatureBackward)
    from = high;
  // Adds up piece by piece, so backward runs get rising lengths, too. A turn that shares its
  // parameter with the sample before keeps that one's length.
  for (const Sample& sample : _samples) {
    if (sample.parameter != from) // the first one may stand behind the start
      length += std::abs(lengths.GetLengthFromParams(_curve->CreateParam(from), _curve->CreateParam(sample.parameter)));
    from = sample.parameter;
    _abscissas.Append(length);
  }
  return _abscissas;
}

double VEXKyCurvatureFunctional::MeasureRatio(const VEXMathPoint& point) const {
  double ratio = 0;
  VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(_wire, nullptr, point, ratio);
  return ratio;
}

/// Where a closed wire begins it ends as well: a point right beside tells which of the two is meant.
double VEXKyCurvatureFunctional::MeasureRatioAtEnd(const Sample& end) const {
  const double ratio = MeasureRatio(end.point), seam = 1e-6;
  if (ratio > seam && ratio < 1 - seam)
    return ratio;
  double from = 0, to = 0;
  _limits.GetExtremities(from, to);
  // Goes a hundredth of the way to the middle: with limits 0 and 10, the end at 10 is asked again
  // at 9.95. The answer is then rounded to exactly 0 or 1.
  const double inwards = (from + to) / 2 - end.parameter;
  return MeasureRatio(_curve->EvalPoint(_curve->CreateParam(end.parameter + inwards / 100))) < 0.5 ? 0 : 1;
}

const VEXRawColldouble& VEXKyCurvatureFunctional::GetlistGlobalRatio() const {
  if (_wire && _ratios.Size() == 0)
    for (const Sample& sample : _samples) {
      // Only the two ends are checked for the seam, which costs them a second measurement.
      const bool isAtEnd = &sample == &_samples.front() || &sample == &_samples.back();
      _ratios.Append(isAtEnd ? MeasureRatioAtEnd(sample) : MeasureRatio(sample.point));
    }
  return _ratios;
}

void VEXKyCurvatureFunctional::ComputeAnalysis(VEXMathSetOfPointsND& base, VEXMathSetOfPointsND& end,
                                               VEXMathSetOfLongs& signs) {
  ComputeAnalysis(base, end, signs, _settings);
}

void VEXKyCurvatureFunctional::ComputeAnalysis(VEXMathSetOfPointsND& base, VEXMathSetOfPointsND& end,
                                               VEXMathSetOfLongs& signs, const VEXKyCurvatureParameters& settings, int,
                                               VEXRawCollint* colours) {
  ComputeAnalysis(base, end, signs, settings, colours);
}

void VEXKyCurvatureFunctional::ComputeAnalysis(VEXMathSetOfPointsND& base, VEXMathSetOfPointsND& end,
                                               VEXMathSetOfLongs& signs, const VEXKyCurvatureParameters& settings,
                                               VEXRawCollint* colours) {
  // Raised to 2 when the settings ask for less, as Discretize needs it.
  Discretize(std::max(2, settings.GetDensity()));
  _flags = settings.GetFlags();
  // These were measured on the former samples. Left as they are, they would be returned again,
  // since only empty lists are filled.
  for (VEXRawColldouble* measured : {&_abscissas, &_ratios, &_parameters})
    measured->RemoveAll();
  signs.Reset();
  if (colours)
    colours->RemoveAll();

  const bool radius = settings.GetFlag(VEXKyCurvatureParameters::Radius);
  // No radius is below 0 and no curvature above infinity, so without a limit in the settings no
  // sample gets the quick colour.
  double limit = radius ? 0 : VEXMathInfinite; // none: nothing passes it
  radius ? settings.GetMaxRadiusValue(limit) : settings.GetMinCurvatureValue(limit);
  unsigned quickColour = 0xFF0000FF; // red, until another one is chosen
  settings.GetQuickModeColor(quickColour);

  _minimum = VEXMathInfinite;
  _maximum = -VEXMathInfinite;
  _greatestLength = 0;
  int sign = GetFirstSign();
  base.Resize(static_cast<int>(_samples.size()));
  end.Resize(static_cast<int>(_samples.size()));
  for (std::size_t i = 0; i < _samples.size(); ++i) {
    const Sample& sample = _samples[i];
    const double value = sample.GetValue(radius);
    base.ReplacePoint(static_cast<int>(i), sample.point);
    end.ReplacePoint(static_cast<int>(i), sample.GetEnd(radius));
    // Turned before it is stored: among curvatures a turn already has the sign of what follows it.
    if (sample.isTurn)
      sign = -sign;
    signs.AddLong(sample.isTurn && radius ? 0 : sign);
    // The 0 of a turn would pass for the smallest radius. With curvatures of 0.02 on the first
    // side and 0.05 on the other, the minimum is -0.05, the maximum 0.02 and the greatest length
    // 0.05.
    if (!sample.isTurn) {
      _minimum = std::min(_minimum, sign * value);
      _maximum = std::max(_maximum, sign * value);
      if (value < VEXMathInfinite)
        _greatestLength = std::max(_greatestLength, value);
    }
    const bool isNarrow = !sample.isTurn && (radius ? value < limit : value > limit);
    if (colours && settings.GetFlag(VEXKyCurvatureParameters::QuickMode))
      colours->Append(isNarrow ? static_cast<int>(quickColour) : 0);
  }
  _lastSign = sign;
}

int VEXKyCurvatureFunctional::GetResult(double parameter, const VEXKyCurvatureParameters& settings, VEXMathPoint& point,
                                        VEXMathPoint& end, double& value, long& index, int, unsigned char) const {
  // Evaluated anew rather than interpolated, so the parameter may lie anywhere between samples.
  // The value has no sign, and the outputs are written even when 0 is returned.
  Sample sample = Evaluate(parameter);
  index = 0;
  // The last match wins, as parameters are in the order of the run. With 0, 0.25 and 0.5, a
  // parameter of 0.3 gives index 1; one before the first sample gives 0.
  for (std::size_t i = 0; i < _samples.size(); ++i)
    if (_runWay == VEXKyCurvatureBackward ? _samples[i].parameter >= parameter : _samples[i].parameter <= parameter)
      index = static_cast<long>(i);
  // A straight place looks where the sample before it does, so that its end point stays in line
  // with the analysis.
  if (sample.curvature == 0)
    sample.away = _samples.empty() ? Across(sample.tangent, _plane) : _samples[static_cast<std::size_t>(index)].away;
  const bool radius = settings.GetFlag(VEXKyCurvatureParameters::Radius);
  point = sample.point;
  end = sample.GetEnd(radius);
  value = sample.GetValue(radius);
  return sample.hasDirection;
}

void VEXKyCurvatureFunctional::GetMinMaxExtremums(double& minimum, double& maximum) const {
  minimum = _samples.empty() ? 0 : _minimum;
  maximum = _samples.empty() ? 0 : _maximum;
}

void VEXKyCurvatureFunctional::GetParticulars(VEXRawCollint& samples, VEXRawColldouble& values) const {
  samples.RemoveAll();
  values.RemoveAll();
  if (_flags & VEXKyCurvatureParameters::WithoutTurns)
    return;
  double low = 0, high = 0;
  _limits.GetExtremities(low, high);
  for (int i = 0; i < static_cast<int>(_samples.size()); ++i) {
    const Sample& sample = _samples[static_cast<std::size_t>(i)];
    if (!sample.isTurn)
      continue;
    samples.Append(i);
    // These lists count from 1, the samples from 0. In the last case a backward parameter is
    // mirrored: with limits 2 and 10, 9 becomes 3, which is 1 behind the start of the run.
    if (_wire)
      values.Append(GetlistGlobalRatio()[i + 1]);
    else if (_flags & VEXKyCurvatureParameters::ByLength)
      values.Append(GetCurvAbscissaDiscret()[i + 1]);
    else
      values.Append(_runWay == VEXKyCurvatureBackward ? low + high - sample.parameter : sample.parameter);
  }
}

double VEXKyCurvatureFunctional::GetCurvLength() const {
  return std::abs(VEXMassProperties1D(_curve, _configuration).GetLengthFromParams(_limits.GetLow(), _limits.GetHigh()));
}
