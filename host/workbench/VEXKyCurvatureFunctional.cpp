#include "VEXKyCurvatureFunctional.h"

#include "VEXMassProperties1D.h"
#include "VEXPGMStaticGlobalRatio.h"

VEXSoftwareModification ModifCurvatureComputation(VEXGuid("{B44C9E65-7CA7-422A-BA80-126419F5A78D}"), 2);

namespace {
constexpr double Straight = 1e-9; // curvatures below are rounding errors
}

double VEXKyCurvatureFunctional::Sample::GetValue(bool radius) const {
  return !radius ? curvature : curvature > 0 ? 1 / curvature : VEXMathInfinite;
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

void VEXKyCurvatureFunctional::SetWireBody(VEXBody* wire, long edges) { _wire = edges > 1 ? wire : nullptr; }

void VEXKyCurvatureFunctional::SetProjectionPlane(const VEXMathPlane* plane) {
  if (plane)
    _plane = *plane;
  else
    _plane.reset();
}

void VEXKyCurvatureFunctional::SetSoftwareConfiguration(VEXSoftwareConfiguration* configuration) {
  _configuration = configuration;
  if (configuration)
    configuration->AddModification(ModifCurvatureComputation);
}

VEXKyCurvatureFunctional::Sample VEXKyCurvatureFunctional::Evaluate(double parameter) const {
  VEXCrvEvalResult result;
  _curve->Eval(_curve->CreateParam(parameter), EvalUpToSecondDerivative, result);
  VEXMathVector first = result.first, second = result.second;
  if (_plane) {
    const VEXMathVector normal = _plane->GetNormal();
    first -= normal * (first * normal);
    second -= normal * (second * normal);
  }
  Sample sample{.parameter = parameter, .point = result.point};
  const double pace = first.Norm();
  if (pace < VEXGetDefaultTolerance().GetSmallLength())
    return sample;
  sample.tangent = first / pace;
  const VEXMathVector bend = (second - sample.tangent * (second * sample.tangent)) / (pace * pace);
  const double curvature = bend.Norm();
  if (curvature < Straight)
    return sample;
  sample.curvature = curvature;
  sample.away = bend / -curvature;
  return sample;
}

namespace {

/// Some direction across another one.
VEXMathVector Across(const VEXMathVector& tangent, const std::optional<VEXMathPlane>& plane) {
  VEXMathVector across = tangent ^ (plane ? VEXMathVector(plane->GetNormal()) : VEXMathVector(0, 0, 1));
  if (across.SquareNorm() < 1e-6)
    across = tangent ^ VEXMathVector(1, 0, 0);
  return across.Normalize();
}

} // namespace

void VEXKyCurvatureFunctional::Discretize(int number) {
  double from = 0, to = 0;
  _limits.GetExtremities(from, to);
  if (_runWay == VEXKyCurvatureBackward)
    std::swap(from, to);
  _samples.clear();
  for (int i = 0; i < number; ++i)
    _samples.push_back(Evaluate(i == number - 1 ? to : from + (to - from) * i / (number - 1)));
  // Straight samples look where their neighbours do.
  const auto bent = std::find_if(_samples.begin(), _samples.end(), [](const Sample& s) { return s.curvature > 0; });
  VEXMathVector away = bent != _samples.end() ? bent->away : Across(_samples.front().tangent, _plane);
  for (Sample& sample : _samples)
    away = sample.curvature > 0 ? sample.away : sample.away = away;
}

void VEXKyCurvatureFunctional::MeasureAlong() {
  _abscissas.RemoveAll();
  _ratios.RemoveAll();
  _parameters.RemoveAll();
  VEXMassProperties1D lengths(_curve, _configuration);
  double length = 0;
  for (std::size_t i = 0; i < _samples.size(); ++i) {
    if (i > 0)
      length += std::abs(lengths.GetLengthFromParams(_curve->CreateParam(_samples[i - 1].parameter),
                                                     _curve->CreateParam(_samples[i].parameter)));
    _abscissas.Append(length);
    _parameters.Append(_samples[i].parameter);
    double ratio = 0;
    if (_wire && VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(_wire, nullptr, _samples[i].point, ratio))
      _ratios.Append(ratio);
  }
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
  Discretize(std::max(2, settings.GetDensity()));
  MeasureAlong();
  base.Reset();
  end.Reset();
  signs.Reset();
  if (colours)
    colours->RemoveAll();

  const bool radius = settings.GetFlag(VEXKyCurvatureParameters::Radius);
  double most = VEXMathInfinite;
  radius ? settings.GetMaxRadiusValue(most) : settings.GetMinCurvatureValue(most);
  unsigned quickColour = 0;
  settings.GetQuickModeColor(quickColour);

  _minimum = VEXMathInfinite;
  _maximum = -VEXMathInfinite;
  int sign = 1;
  const Sample* former = &_samples.front();
  for (const Sample& sample : _samples) {
    // The side is seen from the running tangent, so that a narrow turn between two samples is none.
    if ((former->tangent ^ former->away) * (sample.tangent ^ sample.away) < 0)
      sign = -sign;
    former = &sample;
    const double value = sample.GetValue(radius);
    base.AddPoint(sample.point);
    end.AddPoint(sample.GetEnd(radius));
    signs.AddLong(sign);
    _minimum = std::min(_minimum, sign * value);
    _maximum = std::max(_maximum, sign * value);
    if (colours && settings.GetFlag(VEXKyCurvatureParameters::QuickMode))
      colours->Append(value > most ? static_cast<int>(quickColour) : 0);
  }
}

void VEXKyCurvatureFunctional::GetResult(double parameter, const VEXKyCurvatureParameters& settings,
                                         VEXMathPoint& point, VEXMathPoint& end, double& value, long& index, int,
                                         unsigned char) const {
  Sample sample = Evaluate(parameter);
  index = 0;
  for (std::size_t i = 0; i < _samples.size(); ++i)
    if (_runWay == VEXKyCurvatureBackward ? _samples[i].parameter >= parameter : _samples[i].parameter <= parameter)
      index = static_cast<long>(i);
  if (sample.curvature == 0)
    sample.away = _samples.empty() ? Across(sample.tangent, _plane) : _samples[static_cast<std::size_t>(index)].away;
  const bool radius = settings.GetFlag(VEXKyCurvatureParameters::Radius);
  point = sample.point;
  end = sample.GetEnd(radius);
  value = sample.GetValue(radius);
}

void VEXKyCurvatureFunctional::GetMinMaxExtremums(double& minimum, double& maximum) const {
  minimum = _samples.empty() ? 0 : _minimum;
  maximum = _samples.empty() ? 0 : _maximum;
}

void VEXKyCurvatureFunctional::GetParticulars(VEXRawCollint& samples, VEXRawColldouble& values) const {
  samples.RemoveAll();
  values.RemoveAll();
}

double VEXKyCurvatureFunctional::GetCurvLength() const {
  return std::abs(VEXMassProperties1D(_curve, _configuration).GetLengthFromParams(_limits.GetLow(), _limits.GetHigh()));
}
