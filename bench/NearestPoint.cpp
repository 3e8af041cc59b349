/*
 * Times the distance from a point to a surface against two searches of the kernel, one over the
 * whole surface and one from a given start. Scene holds a surface, its counterpart for the kernel,
 * and 4,096 points above it. Before each timing the own distance has to be no greater than the
 * kernel's, within 1e-6; a smaller one passes.
 */
#include "Measure.h"

#include <Extrema_GenLocateExtPS.hxx>
#include <GeomAPI_ProjectPointOnSurf.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_BSplineSurface.hxx>

#include <cmath>
#include <memory>
#include <vector>

#include "VEXDistanceMin.h"
#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "WavySurface.h"

namespace {

/// A spline surface of 100 by 100 control points, and points above it along a winding way.
struct Scene {
  // Members go in reverse order: the distance first, then the kernel's surface, later the factory
  // it was made with, and the scope last.
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXNurbsSurface* surface = nullptr;
  std::vector<VEXMathPoint> points;
  Handle(Geom_Surface) kernel;
  std::unique_ptr<VEXDistanceMinPtSur> distance;

  Scene() {
    surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
    kernel = VEXKernelSurface(surface);
    for (int i = 0; i < 4096; ++i)
      points.emplace_back(495 + 440 * std::sin(i * 0.0021), 495 + 440 * std::cos(i * 0.0034),
                          60 + 10 * std::sin(i * 0.01));
    distance.reset(VEXCreateDistanceMin(&factory, points[0], surface));
  }
  const VEXMathPoint& At(int i) const { return points[static_cast<std::size_t>(i) % points.size()]; }
};

gp_Pnt ToKernel(const VEXMathPoint& p) { return {p.x, p.y, p.z}; }

/// Anywhere on the surface, against the kernel's global projection.
void NoStart(benchmark::State& state) {
  Scene scene;
  const auto kernelDistance = [&](int i) {
    return GeomAPI_ProjectPointOnSurf(ToKernel(scene.At(i)), scene.kernel).LowerDistance();
  };
  const auto ownDistance = [&](int i) {
    scene.distance->SetPoint(scene.At(i));
    return scene.distance->GetDistance();
  };
  for (int i = 0; i < 4096; i += 173)
    Demand(ownDistance(i) <= kernelDistance(i) + 1e-6, "a nearer point was missed");
  // As 37 shares no factor with 4,096, the rounds reach all the points, but in jumps of 37 places.
  Compare(
      state, "nearest point, no starting value", TimesOther(1.0 / 100),
      [&](int i) { benchmark::DoNotOptimize(ownDistance(37 * i)); },
      [&](int i) { benchmark::DoNotOptimize(kernelDistance(37 * i)); });
}
VEX_BENCHMARK(NoStart);

/// From the last answer, as under a moving hand, against the kernel's local search.
void FromLastAnswer(benchmark::State& state) {
  Scene scene;
  const GeomAdaptor_Surface adaptor(scene.kernel);
  Extrema_GenLocateExtPS local(adaptor, 1e-9, 1e-9);
  scene.distance->SetPoint(scene.points[0]);
  const VEXSurParam start = scene.distance->GetParam();
  VEXSurParam own = start;
  double u = start.GetU(), v = start.GetV();
  // The found parameters become the next start, here in u and v and below in own. The points must
  // therefore be asked for in their order along the way.
  const auto kernelDistance = [&](int i) {
    local.Perform(ToKernel(scene.At(i)), u, v);
    local.Point().Parameter(u, v);
    return std::sqrt(local.SquareDistance());
  };
  const auto ownDistance = [&](int i) {
    scene.distance->SetPoint(scene.At(i), own);
    own = scene.distance->GetParam();
    return scene.distance->GetDistance();
  };
  for (int i = 0; i < 4096; ++i)
    Demand(ownDistance(i) <= kernelDistance(i) + 1e-6, "the answer is not as near as the kernel's");
  // The check left the start values at point 4095, while the timing begins at point 0.
  own = start, u = start.GetU(), v = start.GetV();
  // There and back, so that the way never jumps.
  const auto there = [](int i) { return i / 4096 % 2 == 0 ? i % 4096 : 4095 - i % 4096; };
  // Rounds 4095 and 4096 both ask for point 4095, rounds 8191 and 8192 both for point 0, so a turn
  // is no jump either.
  Compare(
      state, "nearest point, from the last answer", TimesOther(1.3),
      [&](int i) { benchmark::DoNotOptimize(ownDistance(there(i))); },
      [&](int i) { benchmark::DoNotOptimize(kernelDistance(there(i))); });
}
VEX_BENCHMARK(FromLastAnswer);

} // namespace
