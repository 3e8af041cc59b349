/*
 * Times the search for the point where a line meets a face. Two benchmarks send a moving line of
 * sight through a large wavy face, whole or with a hole, and compare the distance from the eye
 * with the kernel's. The third lets a line graze a small face, where the search has no sharply
 * marked answer, and holds it to a fixed time. In all three the answers are checked before the
 * timing.
 */
#include "Measure.h"

#include <cmath>

#include "HoledFace.h"
#include "KernelHits.h"
#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyTopologyServices.h"
#include "WavySurface.h"

namespace {

/// The line under a moving hand through a face of 100 by 100 control points, against the kernel's own search, which has
/// its face prepared.
void HitNearestToTheEye(benchmark::State& state, const char* path, bool hasHole) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  const VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
  const TopoDS_Shape shape =
      hasHole ? HoledFace(VEXKernelSurface(surface)) : BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 1e-7).Face();
  VEXBody* body = VEXBodyOf(&factory, shape);
  KernelHits kernel(VEXShape(body));
  const auto ownDistance = [&](int i) {
    VEXCell* cell = nullptr;
    VEXSurParam param;
    // The eye is both the origin of the line and the point from which the nearest hit is chosen.
    CreateIntersection(body, VEXMathLine(EyeOverWaves(i), down), EyeOverWaves(i), cell, param);
    // A miss gives -1, as it does in the kernel's search, so a line through the hole passes the
    // check only if both sides miss.
    return cell ? surface->EvalPoint(param).DistanceTo(EyeOverWaves(i)) : -1;
  };
  // The steps of 7 try 58 eyes spread along the path.
  for (int i = 0; i < 400; i += 7)
    Demand(std::abs(ownDistance(i) - kernel.FindNearest(EyeOverWaves(i))) < 1e-4, "the line meets the face elsewhere");
  Compare(
      state, path, TimesOther(2), [&](int i) { benchmark::DoNotOptimize(ownDistance(i)); },
      [&](int i) { benchmark::DoNotOptimize(kernel.FindNearest(EyeOverWaves(i))); });
}

void HitOnWholeFace(benchmark::State& state) {
  HitNearestToTheEye(state, "line under the mouse through a face", false);
}
VEX_BENCHMARK(HitOnWholeFace);

void HitOnFaceWithHole(benchmark::State& state) {
  HitNearestToTheEye(state, "line under the mouse through a face with a hole", true);
}
VEX_BENCHMARK(HitOnFaceWithHole);

/// The line grazes a small bent face, so that there is a stretch where both are as good as one.
void GrazingLine(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXMathGridOfPoints poles(6, 6);
  for (int i = 0; i < 6; ++i)
    for (int j = 0; j < 6; ++j)
      poles(i, j) = {1.0 * i, 1.0 * j, std::sin(0.6 * i) * std::cos(0.4 * j)};
  VEXSurface* sheet = factory.CreateNurbsSurface({3, 0, 3}, {3, 0, 3}, 0, poles, nullptr);
  VEXFace* face = nullptr;
  VEXBody* body = CreateFaceFromSurface(&factory, sheet, face);
  // The line is laid through this point of the face, so a hit is certain to exist.
  const VEXSurParam at = sheet->CreateParam(0.2, 0.37);
  VEXMathVector u, v;
  VEXMathDirection normal;
  sheet->EvalFirstDeriv(at, u, v);
  sheet->EvalNormal(at, normal);
  const VEXMathPoint point = sheet->EvalPoint(at);
  // The direction lies almost in the tangent plane: the hundredth part of the normal tilts it by
  // only about half a degree.
  const VEXMathLine line(
      point, VEXMathDirection(VEXMathDirection(u) * 0.8 + VEXMathDirection(v) * 0.6 + VEXMathVector(normal) * 0.01));
  const auto hit = [&] {
    VEXCell* cell = nullptr;
    VEXSurParam param;
    CreateIntersection(body, line, point, cell, param);
    // The hit is measured against the line and not against the chosen point, because along the
    // grazed stretch other places are as good. A miss gives -1, which the check below tells from a
    // true distance.
    return cell ? line.GetDistanceTo(sheet->EvalPoint(param)) : -1;
  };
  const double distance = hit();
  Demand(distance >= 0 && distance <= factory.GetResolution(), "the line misses the face");
  Measure(state, "line that grazes a small face", Milliseconds(50), [&](int) { benchmark::DoNotOptimize(hit()); });
}
VEX_BENCHMARK(GrazingLine);

} // namespace
