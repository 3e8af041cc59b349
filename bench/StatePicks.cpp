#include "Measure.h"

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKySelectionBaseStateCommand.h"

namespace {

/// One curve more, and gone again, with 1,000 selected.
void OneMorePick(benchmark::State& state) {
  constexpr int selected = 1000;
  VEXDriver driver;
  VEXListValVEXISpecObject_var many, one, now;
  for (int i = 0; i <= selected; ++i)
    (i < selected ? many : one).Append(driver.AddCurve({{0, 1.0 * i, 0}, {10, 1.0 * i, 0}}));
  const VEXEventScope act;
  VEXKySelManager selection;
  selection.AddOrRemoveElements(many, {}, 0, 0, 0, 0, 0);
  selection.AddOrRemoveElements(one, {}, 1, 0, 0, 0, 0);
  selection.GetSelection(now);
  Demand(now.Size() == selected + 1 && driver.Editor()->GetCSO()->GetSize() == selected + 1, "the pick is lost");
  Measure(state, "one more pick with 1,000 selected", Milliseconds(4),
          [&](int) { selection.AddOrRemoveElements(one, {}, 1, 0, 0, 0, 0); });
}
VEX_BENCHMARK(OneMorePick);

struct TenStates : VEXKySelectionBaseStateCommand {
  TenStates() : VEXKySelectionBaseStateCommand("TenStates", 0, VEXCommandMode(3)) {
    _agentFlags = WithOKAndCancel;
    InitCommand();
  }
  void BuildGraph() override {
    CreateSelectionStates(10, nullptr);
    VEXKySelectionBaseStateCommand::BuildGraph();
  }
};

/// An agent of nobody's is valued, so that every transition is tried and none holds.
void TransitionsTried(benchmark::State& state) {
  VEXDriver driver;
  auto* command = new TenStates;
  driver.Start(command);
  VEXDialogAgent stranger("Stranger");
  int tried = 0;
  command->AddTransition(command->GetCurrentState(), nullptr, {[&tried] { return ++tried, false; }, {&stranger}});
  stranger.Accept();
  Demand(tried > 0, "no transition is tried");
  Measure(state, "all transitions of one of 10 states tried", {.microseconds = 10}, [&](int) { stranger.Accept(); });
}
VEX_BENCHMARK(TransitionsTried);

} // namespace
