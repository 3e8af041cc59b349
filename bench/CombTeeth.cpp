/*
 * Builds one comb of 10,000 teeth over a wavy row of values and times the computing of its values
 * and texts, its drawing and a pick together. The comb is filled and given its state before its
 * values are computed and the view is made.
 */
#include "Measure.h"
#include "View.h"

#include "VEX3DCustomRep.h"
#include "VEXDriver.h"
#include "VEXKy3DCombGP.h"

namespace {

constexpr int teeth = 10'000, waves = 5;

/// Along the X axis, waves of values from 5 to 15.
void FillComb(VEXKy3DCombGP& comb) {
  VEXMathSetOfPointsND feet(3, teeth), tips(3, teeth);
  for (int i = 0; i < teeth; ++i) {
    // Dividing by teeth - 1 puts the last tooth exactly at View::Side.
    const double x = double(View::Side) * i / (teeth - 1);
    feet.AddPoint(VEXMathPoint(x, 0, 0));
    tips.AddPoint(VEXMathPoint(x, 10 + 5 * std::sin(VEX2PI * waves * i / (teeth - 1)), 0));
  }
  comb.Set(&feet, &tips, VEXMathBox({}, {View::Side, 15, 0}), 5, 15, static_cast<const unsigned*>(nullptr));
}

void Comb(benchmark::State& state) {
  VEXDriver part;
  auto* comb = new VEXKy3DCombGP("Min", "Max", "min", "max", "turn");
  auto* rep = new VEX3DCustomRep;
  rep->AddGP(comb, VEXGraphicAttributeSet());
  FillComb(*comb);
  comb->SetState(VEXKyCombTeeth | VEXKyCombEnvelope | VEXKyCombPickable | VEXKyCombGlobalExtremes |
                     VEXKyCombLocalExtremes | VEXKyCombInflections | VEXKyCombLengths,
                 1);
  comb->ComputeValuesAndText();
  View view(rep);
  // Five waves have five crests and five troughs; with both ends that makes 12 labels, so 2 + 36 =
  // 38 items must be drawn.
  constexpr int labels = 2 * waves + 2; // of crests, troughs and both ends; with a tooth, an arrow and a text each
  Demand(view.Draw() == 2 + 3 * labels, "teeth, envelope or labels are missing");
  Demand(!view.Pick(50).empty() && view.Pick(View::Side * 20 + 50).empty(), "teeth are missed, or hit where none is");
  Measure(state, "a comb of 10,000 teeth: values, draw and pick", Milliseconds(4), [&](int i) {
    comb->ComputeValuesAndText();
    view.Draw();
    benchmark::DoNotOptimize(view.Pick(37 * i));
  });
}
VEX_BENCHMARK(Comb);

} // namespace
