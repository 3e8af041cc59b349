/*
 * Times how fast grids of points and crosses, and bags of labels and arrows, are modified, drawn
 * and picked. Grids builds the grid reps and their views, and most benchmarks check the number of
 * drawn items or what is picked before the timing, so that a quick but empty picture doesn't pass.
 * Where Compare is used, its second call does the same on a bare custom rep of plain primitives;
 * Measure takes a time limit instead.
 */
#include "Measure.h"
#include "View.h"

#include "VEX3DCustomRep.h"
#include "VEX3DMarkerGP.h"
#include "VEXDriver.h"
#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKy3DArrowRep.h"
#include "VEXKy3DGridRep.h"

namespace {

constexpr int side = View::Side;

// The points are one unit apart at z = 0, and shift moves them along x alone: in Net(0.25), point
// (3, 7) lies at (3.25, 7, 0).
VEXMathGridOfPoints Net(double shift = 0) {
  VEXMathGridOfPoints net(side, side);
  for (int i = 0; i < side; ++i)
    for (int j = 0; j < side; ++j)
      net.SetPoint(i, j, VEXMathPoint(i + shift, j, 0));
  return net;
}

/// The bare way: primitives in one custom rep.
template <class Make> VEX3DCustomRep* Bare(int n, Make make) {
  // Here x runs fastest: with a side of 100, primitive 250 goes to (50, 2). The second % side
  // starts again at the first row once side * side primitives are placed, so a larger n stacks
  // them instead of leaving the net.
  auto* rep = new VEX3DCustomRep;
  for (int i = 0; i < n; ++i)
    rep->AddGP(make(VEXMathPointf(static_cast<float>(i % side), static_cast<float>(i / side % side), 0)),
               VEXGraphicAttributeSet());
  return rep;
}
VEXGraphicPrimitive* MakeMarker(const VEXMathPointf& at) { return new VEX3DMarkerGP(&at.x, 1, VEXSymbolPoint); }

class Branch : public VEXDynamicGP {
public:
  explicit Branch(const VEXMathPointf& at) : _ends{at, at + VEXMathVectorf(0.5f, 0, 0)} {}
  void ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport*) override {
    render.DrawLines(&_ends[0].x, 2);
  }

private:
  // Both ends lie side by side, so that the pointer to the first x reaches all six floats when
  // drawing.
  VEXMathPointf _ends[2];
};
VEXGraphicPrimitive* MakeBranch(const VEXMathPointf& at) { return new Branch(at); }

/// The grids, their parts and what they are measured against.
struct Grids {
  // Members are built in the order written: the driver stands before a rep is made and goes after
  // the views, and points and crosses must exist before the views that take them.
  VEXDriver part;
  VEXKy3DGridRep* points = MakePoints();
  VEXKy3DGridRep* crosses = new VEXKy3DGridRep(Net(), 5);
  View pointView{points}, crossView{crosses}, markerView{Bare(side * side, MakeMarker)};
  // Two nets a quarter unit apart; taking them in turn gives each Modify other positions than the
  // call before.
  const VEXMathGridOfPoints nets[2] = {Net(), Net(0.25)};

  static VEXKy3DGridRep* MakePoints() {
    auto* grid = new VEXKy3DGridRep(Net(), 5);
    grid->SetSymbolType(VEXSymbolPoint);
    grid->Modify(Net());
    return grid;
  }
};

void ModifyPoints(benchmark::State& state) {
  Grids grids;
  Demand(grids.pointView.DrawMarkers() == side * side, "points are missing");
  Measure(state, "a grid of 100 x 100 points moves", Milliseconds(2),
          [&](int i) { grids.points->Modify(grids.nets[i % 2]); });
}
VEX_BENCHMARK(ModifyPoints);

void DrawPoints(benchmark::State& state) {
  Grids grids;
  Demand(grids.pointView.DrawMarkers() == side * side && grids.markerView.DrawMarkers() == side * side,
         "points are missing");
  Compare(
      state, "... is drawn, against as many markers", TimesOther(2.5), [&](int) { grids.pointView.Draw(); },
      [&](int) { grids.markerView.Draw(); });
}
VEX_BENCHMARK(DrawPoints);

void PickPoints(benchmark::State& state) {
  Grids grids;
  // A pick number counts x fastest, the grid's children count y fastest. With a side of 100, pick
  // 777 is x = 77, y = 7, and so child 7707.
  for (int i = 0; i < side * side; i += 777)
    Demand(grids.pointView.Pick(i).at(0).reps.back() == grids.points->GetChild(i % side * side + i / side),
           "another point was picked");
  Compare(
      state, "... is picked", TimesOther(5), [&](int i) { benchmark::DoNotOptimize(grids.pointView.Pick(37 * i)); },
      [&](int i) { benchmark::DoNotOptimize(grids.markerView.Pick(37 * i)); });
}
VEX_BENCHMARK(PickPoints);

// Four arms a point, less those that would stick out over the rim, which are side on each of the
// four edges. With a side of 100 that is 40000 - 400 = 39600.
constexpr int branches = 4 * side * (side - 1);

void ModifyCrosses(benchmark::State& state) {
  Grids grids;
  Demand(grids.crossView.Draw() == branches, "branches are missing");
  Measure(state, "a grid of 100 x 100 crosses moves", Milliseconds(6),
          [&](int i) { grids.crosses->Modify(grids.nets[i % 2]); });
}
VEX_BENCHMARK(ModifyCrosses);

void DrawCrosses(benchmark::State& state) {
  Grids grids;
  // More lines than places in the net, so Bare lays them in layers, nearly four deep.
  View bare(Bare(branches, MakeBranch));
  Demand(grids.crossView.Draw() == branches && bare.Draw() == branches, "branches are missing");
  Compare(
      state, "... is drawn, against as many lines", TimesOther(2), [&](int) { grids.crossView.Draw(); },
      [&](int) { bare.Draw(); });
}
VEX_BENCHMARK(DrawCrosses);

void PickCrosses(benchmark::State& state) {
  Grids grids;
  // Unlike for points, any hit will do here; which cross is found isn't compared.
  for (int i = 0; i < side * side; i += 777)
    Demand(!grids.crossView.Pick(i).empty(), "a cross is missed");
  Compare(
      state, "... is picked", TimesOther(2), [&](int i) { benchmark::DoNotOptimize(grids.crossView.Pick(37 * i)); },
      [&](int i) { benchmark::DoNotOptimize(grids.markerView.Pick(37 * i)); });
}
VEX_BENCHMARK(PickCrosses);

/// A thousand reps in a bag.
template <class Make> VEX3DBagRep* Thousand(Make make) {
  auto* bag = new VEX3DBagRep;
  // With a side of 100 this gives ten rows 5 apart: rep 250 stands at (50, 10).
  for (int i = 0; i < 1000; ++i)
    bag->AddChild(make(VEXMathPoint(i % side, 5 * (i / side), 0)));
  return bag;
}
VEXRep* MakeLabel(const VEXMathPoint& at) {
  const VEXMathDirection2D up(0, 1);
  return new VEXKy3DAnnotationTextRep(at, "4.25mm", VEXBottomCenter, &up, 5, 1, 0);
}
VEXRep* MakeArrow(const VEXMathPoint& at) {
  return new VEXKy3DArrowRep(VEXMathPointf(at), VEXMathPointf(at + VEXMathVector(5, 5, 0)));
}

void DrawLabels(benchmark::State& state) {
  VEXDriver part;
  View view(Thousand(MakeLabel));
  Demand(view.Draw() == 1000 && !view.Pick(500).empty(), "labels are missing");
  Measure(state, "1000 labels are drawn", Milliseconds(1), [&](int) { view.Draw(); });
}
VEX_BENCHMARK(DrawLabels);

void PickLabels(benchmark::State& state) {
  VEXDriver part;
  View view(Thousand(MakeLabel));
  Measure(state, "... are picked", Milliseconds(1), [&](int i) { benchmark::DoNotOptimize(view.Pick(37 * i)); });
}
VEX_BENCHMARK(PickLabels);

void DrawArrows(benchmark::State& state) {
  VEXDriver part;
  View view(Thousand(MakeArrow));
  // An arrow counts as two drawn items, a label as one.
  Demand(view.Draw() == 2000, "arrows are missing");
  Measure(state, "1000 arrows are drawn", Milliseconds(1), [&](int) { view.Draw(); });
}
VEX_BENCHMARK(DrawArrows);

void PickArrows(benchmark::State& state) {
  VEXDriver part;
  View view(Thousand(MakeArrow));
  Measure(state, "... are picked", Milliseconds(1), [&](int i) { benchmark::DoNotOptimize(view.Pick(37 * i)); });
}
VEX_BENCHMARK(PickArrows);

} // namespace
