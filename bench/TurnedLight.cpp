/*
 * Times the handling of a light's arrow: dragged by its end, carried along as the view turns, and
 * drawn and picked where it stands. Each benchmark makes a light of its own, tries the step once
 * and demands an effect before it measures.
 */
#include "Measure.h"

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKyLightSourceCommand.h"
#include "VEXViewer.h"
#include "VEXVizViewer.h"
#include "VEXWitness.h"

namespace {

/// A light that stands upright in a view of 800 by 600 pixels, on an empty part.
struct Light {
  Light() {
    const VEXEventScope act;
    command = new VEXKyLightSourceCommand(&owner);
  }
  ~Light() {
    const VEXEventScope act;
    // Runs before the members go, so the owner and the view are still there.
    command->RequestDelayedDestruction();
  }
  /// Where the end of its arrow is seen.
  VEXSpot End() const {
    const VEXMathDirection d = command->GetDirection(1);
    // Pixels count downwards, so y is subtracted: a direction with x = 0 and y = 0.5 is seen at
    // (400, 180).
    return {400 + 240 * d.x, 300 - 240 * d.y};
  }
  VEXDriver hand;
  VEXWitness owner;
  VEXKyLightSourceCommand* command;
};

void Drag(benchmark::State& state) {
  Light light;
  const VEXMathDirection before = light.command->GetDirection(1);
  // Sweeps 100 pixels along a row, then goes one row up: i = 250 gives (450, 298). The places
  // repeat after 10,000 steps.
  const auto drag = [&](int i) { light.hand.Move({400.0 + i % 100, 300.0 - i / 100 % 100}); };
  light.hand.Move(light.End());
  light.hand.Down();
  drag(50);
  Demand(light.command->GetDirection(1) * before < 0.99, "the light stands still");
  Measure(state, "light dragged, with its redraw", {.microseconds = 100}, drag);
  light.hand.Up();
}
VEX_BENCHMARK(Drag);

void Turn(benchmark::State& state) {
  Light light;
  VEX3DViewpoint* view = light.hand.View()->GetMain3DViewpoint();
  const VEXMathDirection before = light.command->GetDirection(0);
  const auto turn = [&](int) { light.hand.Turn({0, 1, 0}, 1); };
  turn(0);
  Demand(light.command->GetDirection(0) * before < 1 - 1e-5, "the light doesn't follow the view");
  Measure(state, "view turned, with a light tied to it", {.microseconds = 100}, turn);
}
VEX_BENCHMARK(Turn);

void Figures(benchmark::State& state) {
  Light light;
  VEXVizViewer* view = light.hand.View()->GetCore();
  const VEXMathPoint2Df end = light.End().pixel;
  const auto look = [&](int) {
    view->Draw();
    return view->Pick(end.x, end.y).size();
  };
  Demand(look(0) > 0, "the arrow isn't under the mouse");
  Measure(state, "figures of a light drawn and picked", {.microseconds = 100}, look);
}
VEX_BENCHMARK(Figures);

} // namespace
