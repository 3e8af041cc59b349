#include "Measure.h"

#include <TopoDS_Face.hxx>

#include "DraggedNet.h"
#include "HoledFace.h"
#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "WavySurface.h"

// Whole moves of a drag, from the mouse to the picture, with all points chosen.

namespace {

constexpr double length = 990; // of a sheet

VEXMathGridOfPoints Sheet(double x = 0, double y = 0) {
  VEXMathGridOfPoints grid(ControlPointsAlong, ControlPointsAlong);
  for (int i = 0; i < ControlPointsAlong; ++i)
    for (int j = 0; j < ControlPointsAlong; ++j)
      grid(i, j) = {x + 10. * i, y + 10. * j, 0};
  return grid;
}

/// The point under the hand moves with it, and others by the law.
void DemandFollowed(const VEXISpecObject_var& feature, int i, int j, const VEXMathPoint& from) {
  const VEXMathGridOfPoints grid = DraggedNet::Written(feature);
  Demand(grid(i, j).DistanceTo(from + VEXMathVector(10, 10, 0)) < 0.01, "the feature did not follow the hand");
}

void Free(benchmark::State& state) {
  DraggedNet net;
  const VEXISpecObject_var sheet = net.hand.AddSurface(Sheet(), 3, 3);
  net.Edit({sheet}, {495, 495, 0});
  net.Take({500, 400, 0});
  DemandFollowed(sheet, 50, 40, {500, 400, 0});
  Report(state, "a drag of a sheet of 100 x 100 control points", Milliseconds(8), net.TimeSteps());
}
VEX_BENCHMARK(Free);

void Trimmed(benchmark::State& state) {
  DraggedNet net;
  VEXBody* body;
  {
    const VEXEventScope event;
    body = VEXBodyOf(net.hand.Factory(), HoledFace(VEXKernelSurface(net.hand.Factory()->CreateNurbsSurface(
                                             {3, 0, 97}, {3, 0, 97}, 0, Sheet(), nullptr))));
  }
  const VEXISpecObject_var sheet = net.hand.Add(body);
  net.Edit({sheet}, {495, 495, 0});
  net.Take({500, 400, 0});
  DemandFollowed(sheet, 50, 40, {500, 400, 0});
  Report(state, "the same with a hole", Milliseconds(16), net.TimeSteps());
}
VEX_BENCHMARK(Trimmed);

void AmongOthers(benchmark::State& state) {
  DraggedNet net;
  for (int i = 0; i < 1000; ++i) {
    const double x = 25.0 * (i % 40), y = 25.0 * (i / 40);
    net.hand.AddCurve({{x, y, -200}, {x + 5, y + 10, -190}, {x + 20, y, -200}});
    VEXMathGridOfPoints patch(4, 4);
    for (int k = 0; k < 16; ++k)
      patch(k / 4, k % 4) = {x + 5 * (k / 4), y + 5 * (k % 4), -300.0 + k % 3};
    net.hand.AddSurface(patch);
  }
  const VEXISpecObject_var sheet = net.hand.AddSurface(Sheet(), 3, 3);
  net.Edit({sheet}, {495, 495, 0});
  net.Take({500, 400, 0});
  DemandFollowed(sheet, 50, 40, {500, 400, 0});
  Report(state, "the same among 2,000 other features", Milliseconds(16), net.TimeSteps());
}
VEX_BENCHMARK(AmongOthers);

/// Sheets that hang together, dragged by their common border.
void Linked(benchmark::State& state, const char* path, int number) {
  DraggedNet::Set("ManipulationFilter", 1); // lines
  DraggedNet net;
  DraggedNet::Set("ManipulationFilter", 1);
  std::vector<VEXISpecObject_var> sheets;
  for (int i = 0; i < number; ++i)
    sheets.push_back(net.hand.AddSurface(Sheet(length * (i % 2), length * (i / 2)), 3, 3));
  if (number == 2)
    net.Edit({sheets[0], sheets[1]}, {length, 495, 0});
  else
    net.Edit({sheets[0], sheets[1], sheets[2], sheets[3]}, {length, 495, 0});
  net.hand.Push("GlobalButton");
  net.Take({length, 403, 0});
  const VEXMathGridOfPoints left = DraggedNet::Written(sheets[0]), right = DraggedNet::Written(sheets[1]);
  Demand(left(99, 40).DistanceTo({length + 10, 410, 0}) < 0.01 && left(99, 40).DistanceTo(right(0, 40)) < 0.001,
         "the common border did not follow the hand");
  Report(state, path, Milliseconds(16), net.TimeSteps());
}
void TwoJoined(benchmark::State& state) { Linked(state, "a drag of two joined sheets", 2); }
void FourLinked(benchmark::State& state) { Linked(state, "a drag of four linked sheets", 4); }
VEX_BENCHMARK(TwoJoined);
VEX_BENCHMARK(FourLinked);

} // namespace
