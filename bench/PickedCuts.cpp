/*
 * Times projecting a wire onto a wavy face and trimming two wires on it where they cross. Scene
 * keeps the factory, the face and the split operator that does the work, and its helpers turn
 * curves into wire bodies. A first result is made and checked before the timing, and each round
 * removes the body it made, so that results don't pile up in the factory.
 */
#include "Measure.h"

#include <cmath>
#include <memory>

#include "VEXDistanceMin.h"
#include "VEXEventScope.h"
#include "VEXKySplitOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "WavySurface.h"

namespace {

/// A wavy face of 100 by 100 control points with wires above it and on it.
struct Scene {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXTopData data;
  // Uses the factory and the data by address, so it stands after them: they are built earlier and
  // destroyed later.
  VEXKySplitOper split{&factory, &data};
  VEXNurbsSurface* surface = nullptr;
  VEXBody* skin = nullptr;

  Scene() {
    surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
    VEXFace* face = nullptr;
    skin = CreateFaceFromSurface(&factory, surface, face);
  }
  VEXBody* Wire(VEXCurve* curve) {
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory, curve, edge);
  }
  VEXBody* Spline(double z) {
    VEXMathSetOfPoints poles(6);
    for (int i = 0; i < 6; ++i)
      poles.SetPoint(i, {200 + 100.0 * i, 300 + 60.0 * (i % 2) + 40 * i, z});
    // Degree 5 with six control points makes a single span.
    return Wire(factory.CreateNurbsCurve(VEXKnotVector(5), 0, poles, nullptr));
  }
};

void Project(benchmark::State& state, const char* path, VEXMathDirection* along) {
  Scene scene;
  VEXBody* wire = scene.Spline(60);
  const VEXEdge* edge = nullptr;
  {
    VEXListPtrVEXCell edges;
    wire->GetAllCells(edges, 1);
    edge = static_cast<VEXEdge*>(edges[1]);
  }
  const auto project = [&](int i) {
    VEXMathPoint picked(200.0 + i % 500, 400, 0);
    int diagnostic = 0;
    return scene.split.CreateProjectionBodyOnBody(scene.skin, wire, along, picked, diagnostic);
  };
  VEXBody* laid = project(0);
  Demand(laid && laid->GetNumberOfDomains() == 1, "the wire isn't projected as a whole");
  VEXListPtrVEXCell made;
  laid->GetAllCells(made, 1);
  for (int i = 1; i < 20; ++i) { // its points lie below those of the wire
    VEXCrvParam start, end, at;
    edge->GetParams(start, end);
    at.SetParam(i / 20.0, start, end);
    // Both curves are read at the same parameter, so the check also asks that the projection keep
    // the wire's parameters.
    const VEXMathPoint from = edge->GetCurve()->EvalPoint(at),
                       on = static_cast<VEXEdge*>(made[1])->GetCurve()->EvalPoint(at);
    // Along the normal the laid point is the nearest one of the surface, so both distances must
    // agree. Along a direction only x and y are compared, which suits a vertical direction alone.
    if (along)
      Demand(std::hypot(from.x - on.x, from.y - on.y) < 2e-3, "the wire isn't projected along the direction");
    else
      Demand(std::abs(std::unique_ptr<VEXDistanceMinPtSur>(VEXCreateDistanceMin(&scene.factory, from, scene.surface))
                          ->GetDistance() -
                      from.DistanceTo(on)) < 2e-3,
             "the wire isn't projected along the normal");
  }
  scene.factory.Remove(laid, 1);
  Measure(state, path, Milliseconds(8), [&](int i) { scene.factory.Remove(project(i), 1); });
}

void AlongTheNormal(benchmark::State& state) {
  Project(state, "wire projected onto a face, along the normal", nullptr);
}
VEX_BENCHMARK(AlongTheNormal);

void AlongADirection(benchmark::State& state) {
  VEXMathDirection down(0, 0, -1);
  Project(state, "wire projected onto a face, along a direction", &down);
}
VEX_BENCHMARK(AlongADirection);

void TrimWhereTheyCross(benchmark::State& state) {
  Scene scene;
  const auto on = [&](double u0, double v0, double u1, double v1) {
    VEXSurface* surface = scene.surface;
    return scene.Wire(scene.factory.CreatePLine(surface, surface->CreateParam(u0, v0), surface->CreateParam(u1, v1)));
  };
  // In the parameters of the surface these lines meet once, at about u = 0.414, v = 0.379.
  VEXBody* wires[] = {on(0.1, 0.2, 0.8, 0.6), on(0.2, 0.7, 0.6, 0.1)};
  const auto trim = [&](int i) {
    // The first pick moves from u = 0.11 to 0.18 and the second stays at 0.21. Both lie before the
    // crossing, towards the starts of their wires, so the rounds pick the same parts.
    VEXMathPoint picked[] = {scene.surface->EvalPoint(scene.surface->CreateParam(0.11 + 0.01 * (i % 8), 0.206)),
                             scene.surface->EvalPoint(scene.surface->CreateParam(0.21, 0.685))};
    VEXMathPoint meetings[2];
    int count = 0;
    unsigned diagnostic = 0;
    VEXBody* result = scene.split.TrimWires(wires, picked, meetings, count, diagnostic);
    Demand(result && count == 1, "the wires aren't trimmed where they cross");
    return result;
  };
  scene.factory.Remove(trim(0), 1);
  Measure(state, "two wires on a face trimmed where they cross", Milliseconds(4),
          [&](int i) { scene.factory.Remove(trim(i), 1); });
}
VEX_BENCHMARK(TrimWhereTheyCross);

} // namespace
