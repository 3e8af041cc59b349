/*
 * Times work on spline surfaces whose cost could grow with their length, weights or number of
 * patches: searches for nearest places, the deviation of a torus, a fit to a lower degree, and a
 * part cut off behind a bent border. Each benchmark first demands a result within its tolerance
 * and only then measures. The surfaces are either waves without weights or tori turned into
 * splines.
 */
#include "Measure.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <GCE2d_MakeSegment.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomConvert.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <TopoDS_Face.hxx>

#include <cmath>

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyMaxDistanceComp.h"
#include "VEXNearestFollower.h"
#include "VEXSplineApproximation.h"
#include "VEXSurfaceBetween.h"

// What conversions and deviations of splines with weights or with many patches wait for.

namespace {

// A clamped spline with single inner knots: 20 patches of degree 3 take 23 poles a side and 21
// knots, and the multiplicities add up to 4 + 19 + 4 = 27, which is poles + degree + 1 as the
// kernel requires. Parameters run from 1 to patches + 1, not from 0.
Handle(Geom_BSplineSurface) Wave(int patches, double length, double width, int degree = 3) {
  const int n = patches + degree;
  TColgp_Array2OfPnt poles(1, n, 1, n);
  for (int i = 0; i < n; ++i)
    for (int j = 0; j < n; ++j)
      poles(i + 1, j + 1) =
          gp_Pnt(length * i / (n - 1), width * j / (n - 1), 5 * std::sin(i * 0.8) * std::cos(j * 0.9));
  TColStd_Array1OfReal knots(1, patches + 1);
  TColStd_Array1OfInteger times(1, patches + 1);
  for (int i = 1; i <= patches + 1; ++i)
    knots(i) = i, times(i) = i == 1 || i == patches + 1 ? degree + 1 : 1;
  return new Geom_BSplineSurface(poles, knots, knots, times, times, degree, degree);
}

/// 10,000 points along a winding way over a surface, each searched from the last.
double FollowPoints(const VEXNearestOnSurface& search, double length, double width) {
  VEXNearestFollower follower(search);
  double sum = 0;
  for (int i = 0; i < 10'000; ++i)
    sum += follower.Find({length * (0.5 + 0.45 * std::sin(i * 0.0021)), width * (0.5 + 0.45 * std::cos(i * 0.0034)), 9})
               .distance;
  return sum;
}

void NearestOnLongSurfaces(benchmark::State& state) {
  const VEXNearestOnSurface square(new GeomAdaptor_Surface(Wave(20, 300, 300))),
      longer(new GeomAdaptor_Surface(Wave(20, 900, 300)));
  for (int i = 0; i < 200; ++i) {
    const VEXMathPoint point(4.5 * i, 150 + 100 * std::sin(i), 9);
    // The follower starts from a neighbour 1 away; its answer may not be farther off than that of
    // a full search.
    VEXNearestFollower follower(longer);
    follower.Find({point.x + 1, point.y, 9});
    Demand(follower.Find(point).distance <= longer.Find(point).distance + 1e-6, "a nearer place was missed");
  }
  Compare(
      state, "10,000 nearest places on a surface three times longer than wide", TimesOther(2),
      [&](int) { benchmark::DoNotOptimize(FollowPoints(longer, 900, 300)); },
      [&](int) { benchmark::DoNotOptimize(FollowPoints(square, 300, 300)); });
}
VEX_BENCHMARK(NearestOnLongSurfaces);

/// How far a torus lies from itself, by points as close as its bends want them.
void DeviationOfARationalTorus(benchmark::State& state) {
  const VEXDriver part;
  const Handle(Geom_Surface) torus = new Geom_ToroidalSurface(gp_Ax3(), 10, 3);
  VEXBody* bodies[2];
  {
    const VEXEventScope event;
    // The comparison of handles is the index: 0 for the exact torus, 1 for its rational spline.
    for (const Handle(Geom_Surface) & shape :
         {torus, Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(torus))})
      bodies[shape != torus] = VEXBodyOf(part.Factory(), BRepBuilderAPI_MakeFace(shape, 1e-7).Shape());
  }
  VEXListPtrVEXCell faces;
  bodies[0]->GetAllCells(faces, 2);
  // Both bodies are measured against the surface of body 0, so measure(0) tells how many points
  // the torus takes without weights.
  const auto measure = [&](int body) {
    const VEXEventScope event;
    VEXKyMaxDistanceComp deviation(static_cast<VEXFace*>(faces[1])->GetSurface(), bodies[body]);
    deviation.Run(VEXKyFineQuality);
    Demand(deviation.HasMeasured() && deviation.GetMaxDistance() < 1e-6, "the torus left itself");
    return deviation.GetNumberOfDiscretPoints();
  };
  Demand(measure(1) <= 3 * measure(0), "the rational torus takes too many points");
  Measure(
      state, "deviation of a torus as a rational spline", Milliseconds(16), [&](int) { measure(1); }, Clock::Passing);
}
VEX_BENCHMARK(DeviationOfARationalTorus);

void ManyPatchesToOrderFour(benchmark::State& state) {
  const Handle(Geom_BSplineSurface) source = Wave(80, 800, 800, 5);
  const auto fit = [&] { return VEXFitSurfaceSimply(new GeomAdaptor_Surface(source), 0.01, 3, 3, 400, 400); };
  const VEXFittedSurface made = fit();
  // Order is degree + 1, so order 4 asks for degree 3, down from 5.
  Demand(made.deviation <= 0.01 && made.surface->UDegree() <= 3, "the surface has another shape or order");
  Measure(state, "a surface of 80 x 80 patches brought to order 4", Milliseconds(4000),
          [&](int) { benchmark::DoNotOptimize(fit().deviation); });
}
VEX_BENCHMARK(ManyPatchesToOrderFour);

/// Of cubic arcs with smooth joints, as a section that was laid on a surface.
Handle(Geom2d_Curve) BentBorder(int arcs, double length, double height) {
  // Two poles for each of the arcs + 1 joints. Inner knots are double, which keeps the joints
  // smooth in their first derivative: 300 arcs give 602 poles, and the multiplicities add up to 4
  // + 299 x 2 + 4 = 606, again poles + degree + 1.
  TColgp_Array1OfPnt2d poles(1, 2 * arcs + 2);
  TColStd_Array1OfReal knots(1, arcs + 1);
  TColStd_Array1OfInteger times(1, arcs + 1);
  for (int i = 0; i <= arcs; ++i) {
    const double x = length * i / arcs, third = length / arcs / 3;
    // The way is a third of an arc along the slope of the wave, whose derivative is 0.2 cos(2x).
    // Poles at equal distances before and after a joint put the joint halfway between them, on the
    // curve.
    const gp_XY at(x, height + 0.1 * std::sin(2 * x)), way(third, third * 0.2 * std::cos(2 * x));
    poles(2 * i + 1) = i == 0 ? at : at - way;
    poles(2 * i + 2) = i == arcs ? at : at + way;
    knots(i + 1) = i;
    times(i + 1) = i == 0 || i == arcs ? 4 : 2;
  }
  return new Geom2d_BSplineCurve(poles, knots, times, 3);
}

void PartBehindALaidCurve(benchmark::State& state) {
  const Handle(Geom_BSplineSurface) torus = GeomConvert::SurfaceToBSplineSurface(
      new Geom_RectangularTrimmedSurface(new Geom_ToroidalSurface(gp_Ax3(), 1000, 300), 0, 1.5, 0, 1.5));
  double u[2], v[2];
  torus->Bounds(u[0], u[1], v[0], v[1]);
  const double middle = (v[0] + v[1]) / 2;
  const auto line = [](const gp_Pnt2d& from, const gp_Pnt2d& to) { return GCE2d_MakeSegment(from, to).Value(); };
  const Handle(Geom2d_Curve) bent = BentBorder(300, u[1], middle);
  // Taken from the curve, as its wave needn't end at the middle height, and the borders have to
  // close.
  const gp_Pnt2d start = bent->Value(bent->FirstParameter()), end = bent->Value(bent->LastParameter());
  // One closed loop: along the curve, down to the lower bound of v, back along it and up to the
  // start.
  const std::vector<Handle(Geom2d_Curve)> borders = {bent, line(end, {u[1], v[0]}), line({u[1], v[0]}, {u[0], v[0]}),
                                                     line({u[0], v[0]}, start)};
  const auto fit = [&] { return VEXSurfaceBetween(torus, borders, 0.001, 0.01, 2); };
  Demand(fit().deviation <= 0.001, "the part left its surface");
  Measure(state, "a part of a torus behind a curve of 300 arcs", Milliseconds(50),
          [&](int) { benchmark::DoNotOptimize(fit().deviation); });
}
VEX_BENCHMARK(PartBehindALaidCurve);

} // namespace
