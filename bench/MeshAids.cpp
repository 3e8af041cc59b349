/*
 * Times the aids drawn for a control net of 100 x 100 points, and two tools that work on such a
 * net: a rectangle that catches points and a smoothing step. All cases but the smoothing take
 * their input from MovingNet, whose two grids alternate with the round number, so that two rounds
 * in a row get different points. The long-lived objects are built before the timed step, which
 * then hands them the next grid or factor.
 */
#include "Measure.h"

#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKy3DMeshLinesRep.h"
#include "VEXKyCPHarmonizationPlanesRep.h"
#include "VEXKyCPInflexionRep.h"
#include "VEXKyCPTrapOnPlane.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySmoothOperator.h"
#include "VEXNurbs.h"
#include "WavySurface.h"

namespace {

/// Every point moves, up and down in turn.
struct MovingNet {
  VEXMathGridOfPoints grids[2] = {WavyGrid(), WavyGrid()};
  MovingNet() {
    for (int i = 0; i < grids[1].GetNbRows(); ++i)
      for (int j = 0; j < grids[1].GetNbColumns(); ++j)
        grids[1](i, j).z += 10;
  }
  // Even rounds give the plain net, odd ones the net raised by 10. The number must not be
  // negative, as -1 % 2 is -1 and would reach before the array.
  const VEXMathGridOfPoints& operator[](int i) const { return grids[i % 2]; }
};

void NetLines(benchmark::State& state) {
  VEXDriver hand;
  const MovingNet net;
  VEX3DBagRep* lines[2];
  {
    const VEXEventScope event;
    for (int direction : {0, 1}) {
      lines[direction] = new VEXKy3DMeshLinesRep(net[0], direction, 13, 0);
      Demand(lines[direction]->GetNbChildren() == 200, "a line is missing");
    }
  }
  // The lines were built from net[0], so round 0 asks for net[1]; with net[i] it would change
  // nothing.
  Measure(state, "lines and pick zones of a net of 100 x 100 moved", Milliseconds(2), [&](int i) {
    for (int direction : {0, 1})
      static_cast<VEXKy3DMeshLinesRep*>(lines[direction])->Modify(net[i + 1], direction);
  });
  const VEXEventScope event;
  for (VEX3DBagRep* rep : lines)
    rep->Destroy();
}
VEX_BENCHMARK(NetLines);

void HarmonisationPlanes(benchmark::State& state) {
  VEXDriver hand;
  const MovingNet net;
  VEXKyCPHarmonizationPlanesRep planes;
  planes.SetActive(1);
  Measure(state, "200 planes of a net of 100 x 100 shown anew", Milliseconds(2), [&](int i) {
    const VEXEventScope event;
    planes.Refresh(net[i]);
  });
}
VEX_BENCHMARK(HarmonisationPlanes);

void Inflexions(benchmark::State& state) {
  VEXDriver hand;
  const MovingNet net;
  VEXBody_var body;
  GetBodyFromSpec(hand.AddSurface(net[0], 3, 3), body);
  VEXKyCPInflexionRep inflexions;
  inflexions.SetActive(1);
  Measure(state, "inflexions of a net of 100 x 100 marked anew", Milliseconds(4), [&](int i) {
    const VEXEventScope event;
    Demand(inflexions.Refresh(net[i], body) == S_OK, "no inflexions");
  });
}
VEX_BENCHMARK(Inflexions);

void Rectangle(benchmark::State& state) {
  const MovingNet net;
  const std::unique_ptr<VEXKyCPTrapOnPlane> trap(VEXKyCPTrapOnPlane::Create());
  VEXMathSetOfPointsND corners(3);
  // Four corners 20,000 apart around the origin enclose the whole net, so all of its 100 x 100 =
  // 10,000 points have to be caught.
  for (const auto& [x, y] : {std::pair{-1e4, -1e4}, {1e4, -1e4}, {1e4, 1e4}, {-1e4, 1e4}})
    corners.AddPoint(VEXMathPoint(x, y, 0));
  VEXRawCollint rows, columns;
  const auto run = [&](int i) {
    trap->SetPlane(VEXMathPlane());
    trap->SetTrapPoints(corners);
    trap->SetGrid(net[i]);
    trap->Run();
    trap->GetResult(rows, columns);
  };
  run(0);
  Demand(rows.Size() == 10000, "not all points were caught");
  Measure(state, "control points in a rectangle, all of 100 x 100", Milliseconds(0.3), run);
}
VEX_BENCHMARK(Rectangle);

void SmoothingSlider(benchmark::State& state) {
  VEXDriver hand;
  auto* panel = new VEXDlgDialog(nullptr, "Panel");
  // Degree 3 with 97 spans takes 97 + 3 = 100 control points in each direction, as many as the net
  // has.
  VEXNurbsSurface* surface = hand.Factory()->CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
  auto* frame = new VEXKySmoothOperator(panel, "Smoothing", surface, VEXKySmoothAtOnce, 0, 1);
  const double factors[] = {0.01, 1, 30, 1000};
  double slowest = 0;
  // Each factor is timed by itself and the slowest is kept, so a slow factor can't hide behind
  // quick ones.
  for (const double factor : factors)
    slowest = std::max(slowest, BestTime([&](int) {
                         const VEXEventScope event;
                         frame->SetSmoothValue(factor);
                         Demand(frame->Run(1) == S_OK, "nothing was smoothed");
                       }));
  Report(state, "a step of the smoothing slider, the slowest factor", Milliseconds(16), slowest);
  panel->RequestDelayedDestruction();
}
VEX_BENCHMARK(SmoothingSlider);

} // namespace
