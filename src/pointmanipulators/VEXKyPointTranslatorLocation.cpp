/*
 * Works out where a move takes the point. ComputeLocationOnGeometry splits the way over up to four
 * directions and moves the axis, then one of three methods turns the result into a parameter on
 * the wire, curve or surface. _DeltaValues carries the amounts between them: lengths on the way
 * in, changes of parameter on the way out. Limits are kept by stopping at an end or, on a surface,
 * by refusing the move or bringing it back.
 */
#include <algorithm>
#include <cmath>

#include "VEXKyPartsAlong.h"
#include "VEXKyPointTranslator.h"
#include "VEXMassProperties1D.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

// Gives 0 for 0, so a step without a sense moves nothing.
int GetSign(double value) { return (value > 0) - (value < 0); }

VEXSurParam BringInto(const VEXSurLimits& limits, const VEXSurParam& param) {
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  return {param.GetPatchU(), std::clamp(param.GetU(), uLow, uHigh), param.GetPatchV(),
          std::clamp(param.GetV(), vLow, vHigh)};
}

} // namespace

/// Whole units count; what is no number is nowhere.
unsigned char VEXKyPointTranslator::CheckPositionValidity(const VEXMathPoint& point) {
  const double size = _ModelSize;
  // The fraction is cut off before the comparison: with a size of 1000, 1000.9 and -1000.9 are
  // inside and 1001 is not. A NaN fails the comparison and is refused.
  const auto isInside = [size](double coordinate) { return std::abs(std::trunc(coordinate)) <= size; };
  return !_GeoFactory || (isInside(point.x) && isInside(point.y) && isInside(point.z));
}

unsigned char VEXKyPointTranslator::CheckSurParamValidity(VEXSurParam& param) {
  if (_SurfaceLimits.GetStatus() != 0)
    return 0;
  // The caller's parameter is changed in place: with U limits of 0 to 1, a U of 1.3 comes back as
  // 1. Only limits that are not valid give 0.
  if (!_SurfaceLimits.IsContaining(param))
    param = BringInto(_SurfaceLimits, param);
  return 1;
}

unsigned char VEXKyPointTranslator::ComputeLocationOnGeometry(const VEXMathVector& way, unsigned char byStep,
                                                              short direction, unsigned char fromDialog) {
  const VEXMathPoint before = _Axis.GetOrigin();
  double(&d)[4] = _DeltaValues;
  // With direction mode 2 and no direction, all four stay 0 and only a typed way moves the axis.
  std::fill(d, d + 4, 0);
  if (direction)
    d[direction - 1] = way * _Directions[direction - 1];
  else if (_DirectionMode == 0)
    d[0] = way * _Directions[0];
  else if (_DirectionMode == 1)
    std::tie(d[0], d[1]) = VEXKyGetPartsAlong(way, _Directions[0], _Directions[1]);
  double along = 0; // what these directions have of it
  if (_DirectionMode == 0) {
    // Opposite directions are folded into the first ones with their sign changed: a way of 5 along
    // direction 3 becomes -5 along direction 1.
    along = d[0] += d[1] - d[2] - d[3];
    d[1] = d[2] = d[3] = 0;
  } else if (_DirectionMode == 1) {
    d[0] -= d[2];
    d[1] -= d[3];
    d[2] = d[3] = 0;
    along = VEXMathVector2D(d[0], d[1]).Norm();
  }
  _DialogEditionDisplacement = fromDialog != 0;
  _AbsoluteDisplacement = fromDialog && (_DirectionMode == 2 || way.Norm() != along);

  VEXMathPoint next = before;
  for (int i = 0; i < 4; ++i)
    next = next + _Directions[i] * d[i];
  // In space a typed point is taken as it is, even if the directions cannot reach it.
  if (fromDialog && !_Geometry)
    next = before + way;
  if (CheckPositionValidity(next))
    _Axis.SetOrigin(next);
  else
    std::fill(d, d + 4, 0);

  if (VEXBody* wire = GetWire())
    MoveOnWire(wire, before + way, byStep);
  else if (VEXCurve* curve = GetCurve())
    MoveOnCurve(curve, byStep);
  else if (GetSurface())
    MoveOnSurface(byStep);
  _Delta = _Axis.GetOrigin() - before;
  // Tells whether there is a geometry, not whether the point moved; without one the callers
  // refresh the panel themselves.
  return _Geometry != nullptr;
}

double VEXKyPointTranslator::GetParametricStep(double sense) const { return GetSign(sense) * _ParametricStep; }

void VEXKyPointTranslator::MoveOnWire(VEXBody* wire, const VEXMathPoint& target, bool byStep) {
  double ratio = _ScalarPosition;
  VEXTopData data;
  // The parametric step is a share of the range: with limits 0 to 1 and a step of 0.1, a backward
  // way takes 0.1 off the ratio. Otherwise the ratio is that of the target point on the wire.
  if (byStep)
    ratio += (_HighU - _LowU) * GetParametricStep(_DeltaValues[0]);
  else
    VEXXHContext::Run([&] { VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire, &data, target, ratio); });
  _DeltaValues[0] = ratio - _ScalarPosition;
  _ScalarPosition = std::clamp(ratio, _LowU, _HighU);
}

/// It stops at the end to which it goes.
void VEXKyPointTranslator::MoveOnCurve(VEXCurve* curve, bool byStep) {
  const double before = _CurveParam.GetParam(), way = _DeltaValues[0];
  double now = before;
  if (byStep)
    now += (_HighU - _LowU) * GetParametricStep(way);
  else if (!VEXXHContext::Run(
               [&] { now = VEXMassProperties1D(curve, nullptr).GetParamFromLength(_CurveParam, way).GetParam(); }))
    now = way < 0 ? _LowU : _HighU;
  // Holds the change asked for, even when the point then stops at an end.
  _DeltaValues[0] = now - before;
  if (now <= _LowU || now >= _HighU)
    _CurveParam = now <= _LowU ? _CurveLimits.GetLow() : _CurveLimits.GetHigh();
  else
    _CurveParam.SetParam((now - _LowU) / (_HighU - _LowU), _CurveLimits);
}

void VEXKyPointTranslator::MoveOnSurface(bool byStep) {
  double(&d)[4] = _DeltaValues;
  const double spanU = _HighU - _LowU, spanV = _HighV - _LowV;
  const double first = d[0] != 0 ? d[0] : d[2], second = d[1] != 0 ? d[1] : d[3];
  const auto getMove = [&](int i, double part) { // of the spans
    return VEXMathVector2D(part * _Directions2D[i].x * spanU, part * _Directions2D[i].y * spanV);
  };
  VEXMathVector2D alongFirst, alongSecond;
  if (byStep) {
    // A step goes along one direction only, and the first wins if both have a part.
    if (first != 0)
      alongFirst = getMove(0, GetParametricStep(first));
    else
      alongSecond = getMove(1, GetParametricStep(second));
  } else {
    const auto getPart = [](VEXPLine* line, double length) {
      // The length becomes a share of the line's whole length: 5 on a line of 50 is 0.1, which
      // moves U by 0.2 on a span of 2. A missing or empty line gives 0 and avoids a division by
      // zero.
      const double whole = line && length != 0 ? VEXMassProperties1D(line, nullptr).GetLength() : 0;
      return whole != 0 ? length / whole : 0;
    };
    if (!VEXXHContext::Run([&] {
          alongFirst = getMove(0, getPart(_PLine1, first));
          alongSecond = getMove(1, getPart(_PLine2, second));
        }))
      return;
  }
  VEXSurParam next = _SurfaceParam + (alongFirst + alongSecond);
  if (next == _SurfaceParam)
    return;
  // Only a point that is inside is kept inside. A move that leaves by more than the rounding is
  // dropped whole; one within it is brought back to the border. With a larger span of 100 the
  // rounding is 0.0001.
  if (GetState(StaysInLimits) && _SurfaceLimits.IsContaining(_SurfaceParam)) {
    const double rounding = 1e-6 * std::max(spanU, spanV); // of a way along the border
    if (!_SurfaceLimits.IsContaining(next, rounding)) {
      std::fill(d, d + 4, 0);
      return RefreshPannel(0);
    }
    next = BringInto(_SurfaceLimits, next);
  }
  // From here the entry holds a change in the parameter plane in place of the length it was read
  // from.
  d[d[0] != 0 ? 0 : 2] = alongFirst * _Directions2D[0];
  d[d[1] != 0 ? 1 : 3] = alongSecond * _Directions2D[1];
  _SurfaceParam = next;
}
