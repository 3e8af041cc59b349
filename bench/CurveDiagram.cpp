/*
 * Times a diagram of ten sine curves under a moving cursor, a search for the nearest point, a pick
 * and the dragging of a side of its frame. Waves sets up the diagram and its viewer, and the
 * benchmarks reach the diagram through its arrow operator and the viewer through its mouse calls.
 * Each check runs before the timing and rests on the known layout of the curves and the frame.
 */
#include "Measure.h"

#include <cmath>

#include "VEXDlgFrame.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXNavigation2DViewer.h"

namespace {

constexpr int Curves = 10, Points = 1000;
constexpr float Width = 800, Height = 600;

/// Ten waves of 1000 points, x from 0 to 999, in a viewer of 800 by 600 pixels.
class Waves {
public:
  Waves() {
    _diagram->SetDefaultStrech(Width / Height);
    // The viewer has to be added before it can be found among the children of the frame, and it
    // gets its size before the data is framed.
    _diagram->AddViewer();
    viewer = dynamic_cast<VEXViewer*>(_diagram->GetDialogFrame()->GetChildren().at(0));
    viewer->SetGraphicSize(Width, Height);
    for (int curve = 0; curve < Curves; ++curve) {
      std::vector<float> points;
      // Points are stored as x and y in turn. Each curve runs 20 points ahead of the one before,
      // so the ten don't cover one another.
      for (int i = 0; i < Points; ++i)
        points.insert(points.end(), {static_cast<float>(i), std::sin(0.02f * static_cast<float>(i + 20 * curve))});
      const int layer = _diagram->AddLayer(1);
      _diagram->GetLayerStyle(1, layer)->SetPlotType(VEXKy2DLayerStyle::Line);
      _diagram->AddData(points.data(), Points, 1, layer);
    }
    _diagram->Reframe();
  }
  ~Waves() { _diagram->RequestDelayedDestruction(); }

  VEXKyDlgCurveDiagram* operator->() const { return _diagram; }
  /// The pixel of a place in the frame, 0 to 1 both ways from its lower left corner.
  static VEXMathPoint2Df At(float x, float y) { return {Width * (x * 7 + 1) / 9, Height * (8 - y * 7) / 9}; }
  void Mouse(int act, const VEXMathPoint2Df& at) { viewer->UserMouse(act, at.x, at.y, 0); }
  std::size_t CountMarkers() { // where the cursor crosses the curves
    std::size_t n = 0;
    for (const VEXDrawnItem& item : viewer->GetDrawnItems())
      n += item.kind == VEXDrawnItem::Markers && item.symbol == VEXSymbolPoint;
    return n;
  }

  VEXViewer* viewer;

private:
  VEXKyDlgCurveDiagram* _diagram = new VEXKyDlgCurveDiagram(nullptr, nullptr, "Waves", 0);
};

void CursorCrossesCurves(benchmark::State& state) {
  Waves waves;
  // The cursor stands between points 500 and 501, so the crossings have to be found on the lines
  // and not just at given points.
  waves->SetCursorPosition(500.5f, 1);
  Demand(waves.CountMarkers() == Curves, "the cursor does not cross each curve");
  Measure(state, "diagram: the cursor moved over 10 curves", Milliseconds(0.2),
          [&](int i) { waves->SetCursorPosition(static_cast<float>(i % Points), 1); });
}
VEX_BENCHMARK(CursorCrossesCurves);

void RunningPointIsFound(benchmark::State& state) {
  Waves waves;
  // Starts at -1, so that a call that sets nothing fails the check.
  int index = -1;
  waves->GetIndiceRunningPoint(700.2f, 1, Curves, index);
  Demand(index == 700, "another point is found");
  Measure(state, "diagram: the running point found", Milliseconds(0.2),
          [&](int i) { waves->GetIndiceRunningPoint(static_cast<float>(i % Points), 1, Curves, index); });
}
VEX_BENCHMARK(RunningPointIsFound);

void DiagramIsPicked(benchmark::State& state) {
  Waves waves;
  const VEXMathPoint2Df side = Waves::At(1, 0.3f);
  Demand(!waves.viewer->Pick(side.x, side.y).empty(), "the side of the frame can't be hit");
  Measure(state, "diagram: a pick", Milliseconds(0.5), [&](int i) {
    // The picks wander along the middle height from the left side to 0.99 of the width.
    const VEXMathPoint2Df at = Waves::At(static_cast<float>(i % 100) / 100, 0.5f);
    benchmark::DoNotOptimize(waves.viewer->Pick(at.x, at.y));
  });
}
VEX_BENCHMARK(DiagramIsPicked);

void SideIsDragged(benchmark::State& state) {
  Waves waves;
  const auto at = [](int i) { return Waves::At(0.5f + static_cast<float>(i % 50) / 100, 0.3f); };
  // The mouse goes to the right side and is pressed there with act 1; the moves with act 0 then
  // drag the side between 0.5 and 0.99 of the width until act 2 lets it go.
  waves.Mouse(0, Waves::At(1, 0.3f));
  waves.Mouse(1, Waves::At(1, 0.3f));
  Measure(state, "diagram: a side dragged", Milliseconds(1), [&](int i) { waves.Mouse(0, at(i)); });
  waves.Mouse(2, at(0));
}
VEX_BENCHMARK(SideIsDragged);

} // namespace
