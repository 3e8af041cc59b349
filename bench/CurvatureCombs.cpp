/*
 * Lays out many small curves with curvature combs in a test view and times what a user does with
 * them: turning the projection plane, refreshing or dragging one curve, drawing, picking and
 * moving the mouse. Combs does the whole setup, so each benchmark starts from combs that are
 * already analysed and drawn. The lists of bodies, features and edges run in parallel: entry n in
 * each belongs to the same curve. They count from 1, while the curve numbers passed to GetPole and
 * Drag count from 0.
 */
#include "Measure.h"

#include "VEXDriver.h"
#include "VEXEdge.h"
#include "VEXEventScope.h"
#include "VEXIGeometricalElement.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXNurbsCurve.h"

namespace {

using Analysis = VEXKyCurvatureAnalysis;

/// Rows of curves of ten poles, each 18 by up to 5 mm, under combs of a hundred teeth.
struct Combs {
  static constexpr int teeth = 100, perRow = 40;
  VEXDriver hand;
  VEXListPtrVEXBody bodies;
  VEXListValVEXISpecObject_var features;
  VEXListPtrVEXEdge edges;
  Analysis* analysis;

  explicit Combs(int number, unsigned flags = 0) {
    for (int i = 0; i < number; ++i) {
      std::vector<VEXMathPoint> poles;
      for (int k = 0; k < 10; ++k)
        poles.push_back(GetPole(i, k));
      features.Append(hand.AddCurve(poles, 3));
      bodies.Append(FindBodyInSpec(features[i + 1]));
      VEXListPtrVEXCell cells;
      bodies[i + 1]->GetAllCells(cells, 1);
      // A curve's body is taken to have one edge, the first in the list.
      edges.Append(static_cast<VEXEdge*>(cells[1]));
    }
    hand.Scale(1);
    hand.Centre({400, 150, 0});
    VEXKyCurvatureParameters wanted(Analysis::Curvature | Analysis::Teeth | Analysis::Envelope | Analysis::InViews |
                                        Analysis::InCompassPlane | flags,
                                    teeth, 10, VEXMathPlane());
    analysis = new Analysis(&wanted, 1, 1, 1, 0, hand.Editor());
    // The analysis learns of the bodies and features, then of their edges, and is made visible
    // before the first refresh. The -1 stands for the whole set, where Drag passes the number of
    // one curve.
    analysis->SetElementsToBeAnalyzed(&bodies, &features);
    analysis->AddCurves(&edges, nullptr);
    analysis->SetVisibility(1, 1);
    analysis->RefreshAnalysis(-1);
    hand.View()->Draw();
  }
  // The analysis isn't deleted directly but asked to go by its own delayed destruction.
  ~Combs() { analysis->RequestDelayedDestruction(); }

  static VEXMathPoint GetPole(int curve, int pole) {
    // Whole-number division gives the row and the remainder the column: curve 50 is in row 1,
    // column 10, so its pole 4 lies at (208, 14.5). A thousand curves fill 25 rows, about 800 by
    // 300, around the centre set above.
    return VEXMathPoint(20.0 * (curve % perRow) + 2 * pole, 12.0 * (curve / perRow) + (pole % 3) * 2.5, 0);
  }
  std::size_t CountDrawnTeeth() {
    std::size_t drawn = 0;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Lines)
        drawn += item.pixels.size() / 2;
    return drawn;
  }
  void Drag(int curve, int i) {
    {
      const VEXEventScope event;
      // Pole 4 counted from 0 is control point 5 counted from 1. It starts from its original place
      // on each call, so the shifts of 0 to 1.8 don't add up.
      VEXMathPoint pole = GetPole(curve, 4);
      pole.y += i % 7 * 0.3;
      VEXVar<VEXNurbsCurve>(features[curve + 1])->SetOneControlPoint(5, pole);
      VEXIGeometricalElement_var(features[curve + 1])->GeometryChanged();
      analysis->RefreshAnalysis(curve + 1);
    }
    // Drawing waits until the event has closed and the curve's comb is up to date.
    VEXVizViewer::DrawMarked();
  }
};

void CompassOverThousandCurves(benchmark::State& state) {
  Combs combs(1000);
  Demand(combs.CountDrawnTeeth() >= 1000u * Combs::teeth, "teeth are missing");
  // The curves are fetched ahead of the timing, so the yardstick measures evaluation alone.
  std::vector<VEXVar<VEXNurbsCurve>> curves;
  for (const VEXISpecObject_var& feature : combs.features)
    curves.push_back(feature);
  VEXMathPlane plane;
  Compare(
      state, "1,000 curves of 100 teeth while the compass is dragged; bare derivatives", TimesOther(3),
      [&](int i) {
        // Five slightly different tilts take turns, so the plane is a new one in each step.
        plane = VEXMathPlane(VEXMathPoint(), VEXMathI, VEXMathDirection(0, 1, 0.01 * (i % 5)));
        const VEXEventScope event;
        combs.analysis->SetProjectionPlane(&plane, 1);
      },
      [&](int) {
        VEXCrvEvalResult result;
        for (const auto& curve : curves)
          for (int k = 0; k < Combs::teeth; ++k) {
            // Dividing by 99.0 spreads 100 parameters from 0 to 1, one for each tooth.
            curve->Eval(curve->CreateParam(k / (Combs::teeth - 1.0)), EvalUpToSecondDerivative, result);
            benchmark::DoNotOptimize(result);
          }
      });
}
VEX_BENCHMARK(CompassOverThousandCurves);

void OneCurveRefreshed(benchmark::State& state) {
  Combs combs(1000);
  Measure(state, "one of 1,000 curves is analysed again", Milliseconds(2), [&](int i) {
    const VEXEventScope event;
    combs.analysis->RefreshAnalysis(i % 1000 + 1);
  });
}
VEX_BENCHMARK(OneCurveRefreshed);

void DrawnCombs(benchmark::State& state) {
  Combs combs(1000);
  Measure(state, "1,000 combs drawn", Milliseconds(30), [&](int) { combs.hand.View()->Draw(); });
}
VEX_BENCHMARK(DrawnCombs);

void PickedCombs(benchmark::State& state) {
  Combs combs(1000);
  std::size_t hits = 0;
  Measure(state, "1,000 combs: what lies under the mouse", Milliseconds(4),
          [&](int i) { hits += !combs.hand.View()->Pick(static_cast<float>(100 + i % 600), 300).empty(); });
  // Checked after the timing, because a single place may well lie between two combs; over the
  // whole sweep at least one pick must hit.
  Demand(hits > 0, "no comb is hit");
}
VEX_BENCHMARK(PickedCombs);

void RunningPoint(benchmark::State& state) {
  Combs combs(1000);
  Measure(state, "the mouse moves over 1,000 combs: pick, tooth and picture", Milliseconds(35), [&](int i) {
    combs.hand.Move({100.0 + i % 600, 300});
  });
}
VEX_BENCHMARK(RunningPoint);

void DraggedCurve(benchmark::State& state) {
  Combs combs(100);
  Measure(state, "a curve dragged among 100 with combs, to the picture", Milliseconds(8),
          [&](int i) { combs.Drag(50, i); });
}
VEX_BENCHMARK(DraggedCurve);

} // namespace
