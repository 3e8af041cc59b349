/*
 * Times the lengthening of a wire that lies on a spline surface, and of a face at one of its
 * borders. In both cases a lambda builds one longer body from a run number. The body for number 0
 * is checked first, as it must have grown by 50, and only then is the lambda timed. Each timed
 * call also removes what it made, so the scene doesn't grow from run to run.
 */
#include "Measure.h"

#include <malloc.h>

#include <GeomLib.hxx>
#include <Geom_BSplineSurface.hxx>

#include <memory>

#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXKyExtendCurveOp.h"
#include "VEXKyExtendOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "WavySurface.h"

namespace {

struct Scene {
  VEXGeoFactory factory;
  VEXTopData data;
  // Members are made in the order in which they stand, so the factory has to come before the
  // surface that it creates. Degree 3 with 97 spans takes 97 + 3 = 100 control points each way.
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);

  void Remove(VEXBody* body) { // as a move of the mouse does, at its end
    const VEXEventScope move;
    factory.Remove(body, 1);
  }
  double LengthOf(VEXBody* wire) {
    return std::unique_ptr<VEXMassProperties3D>(VEXDynCreateMassProperties3D(&data, wire))->GetLength();
  }
};

void Lengthen(benchmark::State& state, const char* path, unsigned char isParametric) {
  Scene scene;
  const double uv[] = {0.2, 0.3, 0.35, 0.6, 0.55, 0.3, 0.8, 0.7};
  VEXEdge* edge = nullptr;
  VEXBody* wire = CreateEdgeFromCurve(
      &scene.factory, scene.factory.CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, scene.surface), edge);
  // The start length runs through 20 to 29, so that successive calls don't ask for the same wire.
  // Number 0 asks for 20 + 30 = 50, the figure checked below. The result is fetched before the
  // operator is removed.
  const auto lengthen = [&](int i) {
    VEXKyExtendCurveOp* op = nullptr;
    VEXCreateTopKyExtendCurveOp(&scene.factory, &scene.data, wire, nullptr, isParametric, op);
    op->SetStartLength(20 + i % 10);
    op->SetEndLength(30);
    op->Run();
    VEXBody* longer = op->GetResult();
    Remove(op);
    return longer;
  };
  VEXBody* longer = lengthen(0);
  Demand(longer && std::abs(scene.LengthOf(longer) - scene.LengthOf(wire) - 50) < 0.005,
         "the wire isn't longer by what was asked");
  scene.Remove(longer);
  Measure(state, path, Milliseconds(5), [&](int i) { scene.Remove(lengthen(i)); });
}

void WireSmoothlyOn(benchmark::State& state) { Lengthen(state, "wire on a face made longer at both ends", 0); }
VEX_BENCHMARK(WireSmoothlyOn);

void WireByItsFormula(benchmark::State& state) {
  Lengthen(state, "wire on a face made longer at both ends, by its own formula", 1);
}
VEX_BENCHMARK(WireByItsFormula);

void FaceAtABorder(benchmark::State& state) {
  Scene scene;
  VEXFace* face = nullptr;
  VEXBody* sheet = CreateFaceFromSurface(&scene.factory, scene.surface, face);
  const auto lengthen = [&](int i) {
    VEXSurParam at = scene.surface->CreateParam(1, 0.5);
    VEXKyExtendOper op(&scene.factory, sheet, 5, &at, 2, 50 + i % 10, 0, 0);
    op.Run();
    return op.GetResult();
  };
  VEXBody* longer = lengthen(0);
  // Stays null if no body was made, so that one check covers both failures.
  const VEXSurface* made = longer ? GetSurfaceFromBody(longer) : nullptr;
  Demand(made, "the face isn't made longer");
  VEXSurLimits limits;
  made->GetLimits(limits);
  VEXMathPoint before = made->EvalPoint(made->CreateParam(1, 0.5));
  double length = 0;
  // Adds up 1000 chords along v = 0.5, from the old border at u = 1 to the new end of the surface;
  // at i = 1000 the parameter is exactly the upper limit.
  for (int i = 1; i <= 1000; ++i) {
    const VEXMathPoint next = made->EvalPoint(made->CreateParam(1 + i / 1000.0 * (limits.GetHigh().GetU() - 1), 0.5));
    length += before.DistanceTo(next);
    before = next;
  }
  Demand(std::abs(length - 50) < 0.005, "the face isn't longer by what was asked");
  scene.Remove(longer);
  const Handle(Geom_Surface) own = VEXKernelSurface(scene.surface);
  mallopt(M_TRIM_THRESHOLD, 1 << 30); // else pages that come and go cost both ways more than the work
  mallopt(M_MMAP_THRESHOLD, 1 << 25);
  Compare(
      state, "face made longer at a border, against the kernel's extension", TimesOther(4),
      [&](int i) { scene.Remove(lengthen(i)); },
      [&](int i) {
        // The kernel's function puts the extended surface into the handle it is given, so each
        // call starts from a fresh copy. Otherwise the extensions would pile up.
        Handle(Geom_BoundedSurface) copy = Handle(Geom_BoundedSurface)::DownCast(own->Copy());
        GeomLib::ExtendSurfByLength(copy, 50 + i % 10, 2, true, true);
        benchmark::DoNotOptimize(copy);
      });
}
VEX_BENCHMARK(FaceAtABorder);

} // namespace
