/*
 * Measures how closely the matched border meets its target and hands out three values, the places
 * where they occur and the target's normals there. GetCCValues starts the run: MeasureConnection
 * tries a checker on the two curves, then one on the two bodies, and MeasureApart samples
 * distances if both give nothing. Results pass through _values and _places, which outlast the
 * call, so the former ones are handed out again when no measurement runs.
 */
#include <algorithm>

#include "VEXDistanceMin.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySurfaceMatchingOper.h"
#include "VEXXHContext.h"

/// The border and its target. One inside a face goes on to either side, and so away from the surface.
VEXKyPairOfCurves VEXKySurfaceMatchingOper::GetConnection() const {
  // TakeTarget keeps a face only together with an edge, so _targetEdge needs no check of its own
  // here.
  VEXPCurve* onFace = _targetFace ? _targetEdge->GetPCurve(_targetFace) : nullptr;
  auto* target = onFace ? onFace : dynamic_cast<VEXPCurve*>(static_cast<VEXCurve*>(_target));
  VEXKyPairOfCurves pair(_borderEdge->GetPCurve(_borderFace), target);
  pair.SetSurface1(_border->GetSurface());
  pair.SetEdgeAndFace1(_borderEdge, _borderFace);
  if (!target)
    return pair;
  pair.SetSurface2(target->GetSurface());
  if (onFace) {
    pair.SetEdgeAndFace2(_targetEdge, _targetFace);
    return pair;
  }
  VEXMathVector inwards, across;
  VEXMathDirection normal;
  VEXCrvParam middle;
  middle.SetParam(0.5, _limits);
  GetRefTangents(middle, across, normal);
  GetSTBMTangents(GetBorderEnd(VEXKyBorderStart), inwards);
  // The cross tangent of the target takes its sign from the way the curve runs. If it points to
  // the same side as the border's inward tangent, their product is positive and the side is turned
  // with -1.
  pair.SetOrientationMat2(across * inwards > 0 ? -1 : 1);
  return pair;
}

void VEXKySurfaceMatchingOper::MeasureConnection() const {
  const auto take = [this](VEXKyConnectCheckerLightOper&& checker) {
    checker.Run();
    // Leaving before the copy keeps _values and _places untouched for the next attempt.
    if (!checker.GetExecStatus())
      return false;
    const double values[] = {checker.GetDistance(), checker.GetAngle(), checker.GetCurvature()};
    const VEXMathPoint* places[] = {checker.GetDistanceMaxLocation(), checker.GetAngleMaxLocation(),
                                    checker.GetCurvatureMaxLocation()};
    for (int i = 0; i < 3; ++i) {
      _values[i] = values[i];
      if (places[i])
        _places[i] = *places[i];
    }
    return true;
  };
  if (_border && _target && take(VEXKyConnectCheckerLightOper(GetConnection())))
    return;
  VEXBody *own = FindBodyInSpec(_borderFeature), *other = FindBodyInSpec(_targetFeature);
  if (!(own && other && take(VEXKyConnectCheckerLightOper(own, other))) && _border && _target)
    MeasureApart();
}

/// Where nothing runs along the target, as at a pole: how far the border is from reaching all of it.
void VEXKySurfaceMatchingOper::MeasureApart() const {
  std::fill_n(_values, 3, 0.0);
  constexpr int steps = 20;
  for (int i = 0; i <= steps; ++i) {
    VEXCrvParam at;
    at.SetParam(double(i) / steps, _limits);
    const VEXMathPoint point = _target->EvalPoint(at);
    double nearest = VEXMathInfinite;
    VEXMathPoint foot;
    for (int k = 0; k <= steps; ++k) {
      at.SetParam(double(k) / steps, GetBorderEnd(VEXKyBorderStart), GetBorderEnd(VEXKyBorderEnd));
      const VEXMathPoint place = _border->EvalPoint(at);
      if (const double distance = place.DistanceTo(point); distance < nearest)
        nearest = distance, foot = place;
    }
    // With >= a distance of 0 at the first sample already sets the places, so curves that coincide
    // get them too.
    if (nearest >= _values[0])
      _values[0] = nearest, std::fill_n(_places, 3, foot);
  }
}

void VEXKySurfaceMatchingOper::GetCCValues(double* values, VEXMathPoint* places, VEXMathDirection* normals) const {
  if (!values || !places || !normals)
    return;
  if (_borderEdge && _borderFeature && _target && _targetFeature)
    VEXXHContext::Run([this] { MeasureConnection(); });
  // A target that lies on no surface has no normal: angle and curvature become 0 and the caller's
  // normals stay as they were passed in.
  const auto* on = dynamic_cast<const VEXPCurve*>(static_cast<VEXCurve*>(_target));
  if (!on)
    _values[1] = _values[2] = 0;
  for (int i = 0; i < 3; ++i) {
    values[i] = _values[i];
    places[i] = _places[i];
    if (on)
      VEXXHContext::Run([&] {
        const std::unique_ptr<VEXDistanceMinPtCrv> nearest(VEXCreateDistanceMin(_factory, places[i], _target));
        VEXSurParam at;
        on->EvalParam(nearest->GetParam(), at);
        on->GetSurface()->EvalNormal(at, normals[i]);
      });
  }
}
