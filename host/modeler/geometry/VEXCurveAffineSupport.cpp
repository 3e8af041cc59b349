/*
 * Finds whether a curve is a point or lies on a line, in a plane or only in space, within a
 * tolerance. Run gathers points that stand for the curve, fits an origin and three directions to
 * them, and judges by how far the points reach along each direction.
 */
#include "VEXCurveAffineSupport.h"

#include "VEXKernel.h"
#include "VEXMathSetOfPoints.h"

// Without a factory the resolution of the default tolerance is used.
VEXCurveAffineSupport::VEXCurveAffineSupport(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                             VEXCurve* curve)
    : VEXGeoOperator(configuration), _curve(curve),
      _tolerance(factory ? factory->GetResolution() : VEXGetDefaultTolerance().GetResolution()) {}

int VEXCurveAffineSupport::Run() {
  _ran = true;
  // A NURBS curve lies in the hull of its control points; any other is sampled.
  std::vector<VEXMathPoint> points;
  VEXCrvLimits limits, whole;
  _curve->GetLimits(limits);
  _curve->GetMaxLimits(whole);
  const auto spline = Handle(Geom_BSplineCurve)::DownCast(VEXKernelCurve(_curve));
  // The poles describe the whole curve, so for a shorter part they could reach out of a line or
  // plane that holds the part.
  if (spline && limits.GetLow() == whole.GetLow() && limits.GetHigh() == whole.GetHigh()) {
    for (int i = 1; i <= spline->NbPoles(); ++i)
      points.push_back(VEXFromKernel(spline->Pole(i)));
  } else {
    // A curve of 3 arcs gets 61 samples, 20 steps for each arc and the closing end.
    const int n = 20 * _curve->GetNumberOfArcs() + 1;
    std::vector<VEXCrvEvalResult> samples(static_cast<std::size_t>(n));
    _curve->Eval(limits, n, EvalPoint, samples.data());
    for (const VEXCrvEvalResult& sample : samples)
      points.push_back(sample.point);
  }
  const VEXMathSetOfPoints set(static_cast<int>(points.size()), points.data());
  VEXMathPoint origin;
  VEXMathVector directions[3];
  int kind = 0;
  set.GetAffineSpace(origin, directions, kind);
  const auto reach = [&](int direction) {
    double most = 0;
    for (const VEXMathPoint& point : points)
      most = std::max(most, std::abs((point - origin) * directions[direction]));
    return most;
  };
  // The third direction is tested first, as the first one that counts decides the kind. With a
  // tolerance of 0.001, reaches of 5, 2 and 0.0004 give Plane. The line and plane below are set
  // for every kind, so look at the kind before using them.
  _space = reach(2) > _tolerance ? Space : reach(1) > _tolerance ? Plane : reach(0) > _tolerance ? Line : Point;
  _line = VEXMathLine(origin, VEXMathDirection(directions[0]));
  _plane = VEXMathPlane(origin, directions[0], directions[1]);
  return 0;
}

VEXCurveAffineSupport* VEXCreateCurveAffineSupport(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                   VEXCurve* curve, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXCurveAffineSupport>(factory, configuration, curve), skill);
}
