/*
 * Times the work around selecting: adding a pick to a large selection, picking a sheet repeatedly,
 * ending a command, lighting elements, trying transitions and hovering. The small command types
 * build a given number of selection states, and the driver starts them and plays the user. Work
 * that can be repeated goes through Measure; a step that changes the document or ends the command
 * is timed once with Now and handed to Report. Counts of elements or calls show that the work was
 * really done.
 */
#include "Measure.h"

#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXIDescendants.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKySelectionBaseStateCommand.h"
#include "VEXLine.h"

namespace {

/// One curve more, and gone again, with 1,000 selected.
void OneMorePick(benchmark::State& state) {
  constexpr int selected = 1000;
  VEXDriver driver;
  VEXListValVEXISpecObject_var many, one, now;
  // Curves 0 to 999 go into many and the last one, number 1000, into one.
  for (int i = 0; i <= selected; ++i)
    (i < selected ? many : one).Append(driver.AddCurve({{0, 1.0 * i, 0}, {10, 1.0 * i, 0}}));
  const VEXEventScope act;
  VEXKySelManager selection;
  selection.AddOrRemoveElements(many, {}, 0, 0, 0, 0, 0);
  selection.AddOrRemoveElements(one, {}, 1, 0, 0, 0, 0);
  selection.GetSelection(now);
  // The manager's own list and the editor's set must agree on 1001 elements.
  Demand(now.Size() == selected + 1 && driver.Editor()->GetCSO()->GetSize() == selected + 1, "the pick is lost");
  Measure(state, "one more pick with 1,000 selected", Milliseconds(4),
          [&](int) { selection.AddOrRemoveElements(one, {}, 1, 0, 0, 0, 0); });
}
VEX_BENCHMARK(OneMorePick);

struct Converting : VEXKySelectionBaseStateCommand {
  explicit Converting(unsigned flags = 0) : VEXKySelectionBaseStateCommand("Converting", 0, VEXCommandMode(3)) {
    _agentFlags = WithOKAndCancel | WithApproximation | flags;
    _panel = new VEXDlgDialog(nullptr, "Panel", VEXDlgDiaOK);
    _panel->SetFather(this);
    // Called once the flags and the panel are set. As this is the derived constructor, virtual
    // calls made from here already reach the overrides of this class.
    InitCommand();
  }
  void BuildGraph() override {
    // The states are created before the base class builds its graph; the other commands here keep
    // the same order.
    CreateSelectionStates(1, nullptr);
    VEXKySelectionBaseStateCommand::BuildGraph();
  }
};

/// Each pick makes a copy to work on, and notes what its original looks like.
void SameSheetAgain(benchmark::State& state) {
  constexpr int size = 100, picks = 60;
  VEXDriver driver;
  VEXMathGridOfPoints net(size, size);
  // n is split into row and column: 250 becomes (2, 50).
  for (int n = 0; n < size * size; ++n)
    net.SetPoint(n / size, n % size, VEXMathPoint(n / size, n % size, 0));
  const VEXISpecObject_var sheet = driver.AddSurface(net, 3, 3);
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetKeepOriginal(1, 1);
  driver.Start(new Converting(Converting::KeepsOriginals));
  // Starts at 1, so 59 picks go by untimed and the one below is the 60th.
  for (int i = 1; i < picks; ++i)
    driver.PickInTree(sheet);
  const double start = Now(Clock::Working);
  driver.PickInTree(sheet);
  Report(state, "a sheet of 100 x 100 points is picked for the 60th time", Milliseconds(16),
         Now(Clock::Working) - start);
  // The sheet itself and one copy for each pick: 61 children.
  Demand(VEXIDescendants_var(driver.Document()->GetPart())->GetNumberOfChildren() == picks + 1, "copies are missing");
  // The settings object isn't owned by this function and outlives it, so the option is switched
  // off again.
  settings->SetKeepOriginal(0, 1);
}
VEX_BENCHMARK(SameSheetAgain);

/// Lines that were converted when the command started with them.
void EndWithConverted(benchmark::State& state) {
  constexpr int lines = 1000;
  VEXDriver driver;
  for (int i = 0; i < lines; ++i) {
    VEXLine* line = driver.Factory()->CreateLine(VEXMathPoint(0, i, 0), VEXMathPoint(10, i, 0));
    // The limits 0 and 10 match the two end points, which are 10 apart.
    line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(10)));
    VEXISpecObject_var element = driver.Add(line);
    // The lines are selected before the command starts, so that it finds them at its start.
    AddElementToCSO(element);
  }
  driver.Start(new Converting);
  const VEXIDescendants_var part(driver.Document()->GetPart());
  // Each line has its converted element beside it, hence twice the number. The same count is asked
  // for after OK, so neither originals nor results may vanish.
  Demand(part->GetNumberOfChildren() == 2 * lines, "the lines are not converted");
  const double start = Now(Clock::Working);
  driver.OK("Panel");
  Report(state, "OK with 1,000 converted lines selected", Milliseconds(30), Now(Clock::Working) - start);
  Demand(part->GetNumberOfChildren() == 2 * lines, "selected elements are gone");
}
VEX_BENCHMARK(EndWithConverted);

/// Lit and put out one by one, as undo and the end of a command do.
void ManyLights(benchmark::State& state) {
  constexpr int number = 2000;
  VEXDriver driver;
  const auto picks = VEXSO_var::Take(new VEXSO);
  for (int i = 0; i < number; ++i)
    picks->AddElement(
        VEXPathElement_var::Take(BuildPathFromSpec(driver.AddCurve({{0, 1.0 * i, 0}, {10, 1.0 * i, 0}}))));
  const VEXEventScope act;
  VEXHSO* lit = driver.Editor()->GetHSO();
  Measure(state, "2,000 picks lit and put out again", Milliseconds(20), [&](int) {
    lit->AddSO(picks, 0);
    Demand(lit->GetSize() == number, "some aren't lit");
    // Walks the list of picks and not the one being emptied, so the removal doesn't disturb the
    // loop. Each call puts out what it lit, and the next one has the same work to do.
    for (const VEXPathElement_var& pick : picks->GetElements())
      lit->RemoveElement(pick);
  });
}
VEX_BENCHMARK(ManyLights);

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
  // The condition counts and then yields false, so the transition is never taken, the command
  // stays in its state and each Accept meets the same transitions.
  command->AddTransition(command->GetCurrentState(), nullptr, {[&tried] { return ++tried, false; }, {&stranger}});
  stranger.Accept();
  Demand(tried > 0, "no transition is tried");
  Measure(state, "all transitions of one of 10 states tried", {.microseconds = 10}, [&](int) { stranger.Accept(); });
}
VEX_BENCHMARK(TransitionsTried);

/// Takes curves, of which it looks at each one under the mouse.
struct Choosy : VEXKySelectionBaseStateCommand {
  Choosy() : VEXKySelectionBaseStateCommand("Choosy", 0, VEXCommandMode(3)) {
    _agentFlags = WithOKAndCancel;
    InitCommand();
  }
  void BuildGraph() override {
    CreateSelectionStates(2, nullptr);
    VEXKySelectionBaseStateCommand::BuildGraph();
  }
  // Accepts whatever it is asked about and counts the questions, which is how Hover knows that the
  // filter was reached.
  HRESULT FilterSelection(short, VEXDialogAgent*) override { return ++asked, S_OK; }
  int asked = 0;
};

/// On a curve and off it again, with the pick.
void Hover(benchmark::State& state) {
  VEXDriver driver;
  driver.AddCurve({{0, 0, 0}, {10, 0, 0}});
  driver.Scale(0.1);
  driver.Centre({5, 0, 0});
  auto* command = new Choosy;
  driver.Start(command);
  // Even numbers put the mouse on the curve at y = 0, odd ones beside it at y = 3, so each move
  // enters or leaves it.
  const auto move = [&](int i) { driver.Move(VEXMathPoint(5, i % 2 ? 3 : 0, 0)); };
  move(0);
  Demand(command->asked > 0, "the filter isn't asked");
  Measure(state, "hover in a selection state", Milliseconds(0.2), move);
}
VEX_BENCHMARK(Hover);

} // namespace
