/*
 * Keeps a curve together with its curvature computation and answers where a length or parameter
 * lies along its run. Take has to come first, since the other questions go to the functional it
 * makes or refills. Box and length are cached against the curve's change count: Measure drops both
 * when the count differs, then computes the box at once, while the length waits until it is asked
 * for.
 */
#include "VEXKyCurvatureElement.h"

#include "VEXMassProperties1D.h"
#include "VEXXHContext.h"

void VEXKyCurvatureElement::Take(VEXCurve* curve, VEXEdge* edge, const VEXCrvLimits& limits,
                                 const VEXKyCurvatureParameters& parameters, const VEXMathPlane* plane,
                                 VEXKyCurvatureRunWayDef runWay) {
  _curve = curve;
  _edge = edge;
  _runWay = runWay;
  if (_functional)
    _functional->SetCurve(curve, limits, parameters, plane);
  else
    _functional = std::make_unique<VEXKyCurvatureFunctional>(curve, limits, parameters, plane);
  _functional->SetCurveRunWay(runWay);
  // The limits may be new though the curve is the same, so the count alone would not show that the
  // old measures are stale.
  _measuredAt.reset();
}

void VEXKyCurvatureElement::Empty() {
  _curve = nullptr;
  _edge = nullptr;
  quickColours.clear();
}

void VEXKyCurvatureElement::Measure() {
  if (_measuredAt == _curve->GetChangeCount())
    return;
  // Noted before measuring: a box that fails stays empty until the curve changes or Take is
  // called, and is not tried at every question.
  _measuredAt = _curve->GetChangeCount();
  _length.reset();
  _box = {};
  VEXXHContext::Run([this] { _curve->GetBoundingBox(_functional->GetCrvLimits(), _box); });
}

const VEXMathBox& VEXKyCurvatureElement::GetBox() {
  Measure();
  return _box;
}

double VEXKyCurvatureElement::GetLength() {
  Measure();
  if (!_length) {
    // Set first, so that a failed computation leaves 0 and the value read below exists.
    _length = 0;
    VEXXHContext::Run([this] { _length = _functional->GetCurvLength(); });
  }
  return *_length;
}

double VEXKyCurvatureElement::GetRunParameter(double parameter) const {
  double low = 0, high = 0;
  GetEnds(low, high);
  // Mirrors within the limits: with 2 and 10, a backward run turns 3 into 9, and 9 into 3.
  return _runWay == VEXKyCurvatureBackward ? low + high - parameter : parameter;
}

double VEXKyCurvatureElement::GetParameterOfRun(double runParameter) const {
  double low = 0, high = 0;
  GetEnds(low, high);
  return GetRunParameter(std::clamp(runParameter, low, high)); // there and back is the same way
}

double VEXKyCurvatureElement::GetParameterAtLength(double length) {
  double low = 0, high = 0;
  GetEnds(low, high);
  double start = low, end = high;
  if (_runWay == VEXKyCurvatureBackward)
    std::swap(start, end);
  if (length <= 0)
    return start;
  if (length >= GetLength())
    return end;
  double parameter = end;
  VEXXHContext::Run([&] {
    const VEXMassProperties1D lengths(_curve, nullptr);
    // Backwards the start is the high limit, so the length is negated to walk down from it. If
    // this fails, the end is the answer.
    parameter = lengths.GetParamFromLength(_curve->CreateParam(start), start < end ? length : -length).GetParam();
  });
  return parameter;
}
