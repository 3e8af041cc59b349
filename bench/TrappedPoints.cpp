/*
 * Times how the points of a cloud that belong to a face are told from the rest, once by trap and
 * once by box. Each benchmark builds its own scan, which counts the points over the face while it
 * lays them out, and demands that the operator's count fits. That count is read before the first
 * timed run.
 */
#include "Measure.h"

#include <cmath>

#include "VEXEventScope.h"
#include "VEXKyAutoTrapOper.h"
#include "VEXKyTopologyServices.h"
#include "WavySurface.h"

namespace {

/// A cloud of 100,000 points on a wavy surface and round about; three quarters of them lie over its face.
struct Scan {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXFace* face = nullptr;
  VEXMathSetOfPointsND cloud{3};
  int over = 0;

  Scan() {
    VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
    CreateFaceFromSurface(&factory, surface, face);
    // The half keeps u off 1: i = 299 gives 0.998 and i = 300 gives 1.002, so 300 x 250 = 75,000
    // points count as over.
    const auto ratio = [](int i, int number) { return (i + 0.5) / number; };
    for (int i = 0; i < 400; ++i)
      for (int j = 0; j < 250; ++j) {
        const double u = ratio(i, 300), v = ratio(j, 250);
        over += u < 1 ? 1 : 0;
        VEXMathPoint point = surface->EvalPoint(surface->CreateParam(std::min(u, 1.0), v));
        if (u > 1)
          point.x += 1000 * (u - 1) + 60;
        cloud.AddPoint(point);
      }
  }
};

void PointsOverFace(benchmark::State& state) {
  Scan scan;
  VEXKyAutoTrapOper oper(scan.face, &scan.cloud, 1);
  Demand(oper.GetNumberOfPoints() == scan.over, "the trap holds other points than those over the face");
  Measure(state, "100,000 points trapped over a face", Milliseconds(10), [&](int) { oper.Run(5, 5); });
}
VEX_BENCHMARK(PointsOverFace);

void PointsInBox(benchmark::State& state) {
  Scan scan;
  VEXKyAutoTrapOper oper(scan.face, &scan.cloud, 2);
  Demand(oper.GetNumberOfPoints() > 0.95 * scan.over && oper.GetNumberOfPoints() <= scan.over,
         "the box holds other points than those on the face");
  Measure(state, "100,000 points taken in a box round a face", Milliseconds(10), [&](int) { oper.Run2(); });
}
VEX_BENCHMARK(PointsInBox);

} // namespace
