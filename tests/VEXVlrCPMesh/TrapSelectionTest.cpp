/*
 * Drags rectangles over two small nets and checks which points the shared trap selection reports
 * for each. The fixture registers both nets under one owner, which subscribes to the trap's events
 * and reads the catch back as text. Further tests run the same drags with Control, in moved and
 * perspective views, on top of a surface and beside a command that picks. The last ones follow the
 * indicator from view to view and the shared instance until it is cleaned up.
 */
#include "Nets.h"
#include "VEXDriver.h"
#include "VEXIndicator.h"
#include "VEXKyCPTrapSelection.h"
#include "VEXPathElementAgent.h"
#include "VEXStateCommand.h"
#include "components/Placement.h"

namespace {

/// Who has two meshes and hears of drags.
class Owner : public VEXClass<Owner, VEXEventSubscriber> {
public:
  explicit Owner(VEXKyCPTrapSelection* trap) : _trap(trap) {
    AddCallback(trap, VEXKyCPTrapSelection::GetBeginManipulateEvent(), &Owner::Hear);
    AddCallback(trap, VEXKyCPTrapSelection::GetManipulateEvent(), &Owner::Hear);
  }
  void Hear(const char* event, void*, VEXNotification*, void*, int) {
    // Compared as strings, since two equal event names need not have the same address.
    heard += event == std::string(VEXKyCPTrapSelection::GetManipulateEvent()) ? 'm' : 'b';
  }
  /// "01 32": point (0, 1), then (3, 2).
  std::string Caught(int mesh) const {
    VEXRawCollint rows, columns;
    // Keeps a mesh the trap does not know apart from one with nothing caught, which gives an empty
    // text.
    if (FAILED(_trap->GetTrapSelection(mesh, this, rows, columns)))
      return "unknown";
    std::string text;
    for (int k = 1; k <= rows.Size(); ++k)
      text += (text.empty() ? "" : " ") + std::to_string(rows[k]) + std::to_string(columns[k]);
    return text;
  }
  std::string heard;

private:
  VEXKyCPTrapSelection* _trap;
};

/// A command that picks things and counts them.
struct Picking : VEXClass<Picking, VEXStateCommand> {
  Picking() : VEXClass("Picking") {}
  void BuildGraph() override {
    // The one state leads back to itself, so the command goes on counting picks until something
    // ends it.
    VEXDialogState* only = GetInitialState("Pick");
    only->AddDialogAgent(agent);
    AddTransition(only, only, IsOutputSetCondition(agent), Action(&Picking::Count));
  }
  unsigned char Count(void*) { return ++picks, 1; }
  VEXPathElementAgent* agent = new VEXPathElementAgent("Agent", nullptr, 0x20000);
  int picks = 0;
};

struct TrapSelection : testing::Test {
  TrapSelection() {
    hand.Look({0, 0, -1}, {0, 1, 0});
    hand.Scale(0.25);
    hand.Centre({15, 15, 0});
    trap->UpdateTrapSelection(1, &owner, Net(3, 3));
    trap->UpdateTrapSelection(2, &owner, Net(3, 3, {30, 0, 0}));
  }
  // Members are destroyed in reverse order: the owner goes first, then the trap, and the driver
  // last. The owner is also built from the trap and has to stay below it.
  VEXDriver hand;
  const VEXVar<VEXKyCPTrapSelection> trap = VEXVar<VEXKyCPTrapSelection>::Take(VEXKyCPTrapSelection::GetInstance());
  Owner owner{trap};
};

VEXRawCollint List(std::initializer_list<int> numbers) {
  VEXRawCollint list;
  for (int number : numbers)
    list.Append(number);
  return list;
}

} // namespace

TEST_F(TrapSelection, ADragCatchesThePointsInItsRectangle) {
  // The rectangle spans x 5 to 35 and y -5 to 15. With points 10 apart, the first net has x 10 and
  // 20 in it and the second, which starts at x 30, its row 0; of both, columns 0 and 1.
  hand.Drag({35, 15, 0}, {5, -5, 0});
  EXPECT_EQ(owner.Caught(1), "10 11 20 21");
  EXPECT_EQ(owner.Caught(2), "00 01");
  EXPECT_EQ(owner.Caught(3), "unknown");
  EXPECT_EQ(owner.heard.substr(0, 2), "bm");
  hand.Drag({5, 5, 0}, {15, 15, 0});
  EXPECT_EQ(owner.Caught(1), "11"); // the last drag alone counts
  EXPECT_EQ(owner.Caught(2), "");
}

TEST_F(TrapSelection, WithControlItTurnsThemOffAndOn) {
  // Starts from 22, 11 and 02. The drag then turns 11 off and appends 21, while the others keep
  // their order.
  EXPECT_EQ(trap->UpdateTrapSelection(1, &owner, List({2, 1, 0}), List({2, 1, 2})), S_OK);
  EXPECT_EQ(trap->UpdateTrapSelection(3, &owner, List({2}), List({2})), E_FAIL);
  hand.Drag({5, 5, 0}, {25, 15, 0}, VEXControl); // over (1, 1) and (2, 1)
  EXPECT_EQ(owner.Caught(1), "22 02 21");
}

TEST_F(TrapSelection, TheRectangleIsThatOfTheScreenAlsoInAPartShownMoved) {
  const VEXMathTransformation mirrored(VEXMathPlane(VEXMathPoint(), VEXMathI));
  VEXMathGridOfPoints net = Net(3, 3);
  net(2, 2).z = 40; // nearer to the eye
  trap->UpdateTrapSelection(1, &owner, net);
  for (const auto& [placement, isPerspective] :
       {std::pair(ShownTurned(), false), {ShownTurned(), true}, {mirrored, false}, {mirrored, true}}) {
    hand.Place(placement);
    hand.Look({1, 1, -1}, {0, 0, 1}, isPerspective);
    hand.Scale(0.25);
    hand.Centre({15, 15, 0});
    for (const int i : {1, 2}) {
      hand.Move(net(i, i));
      float x = 0, y = 0;
      // The mouse has just been moved onto the point, so its position is where the point appears
      // on the screen. A rectangle of 5 to each side of it holds that point under every placement.
      hand.View()->GetMousePosition(x, y);
      hand.Drag({x - 5., y - 5.}, {x + 5., y + 5.});
      EXPECT_EQ(owner.Caught(1), i == 1 ? "11" : "22") << isPerspective;
      EXPECT_EQ(owner.Caught(2), "");
    }
  }
}

TEST_F(TrapSelection, ATrapCommandLetsOneDragBeginOnThings) {
  // Net multiplies its directions by 10, so this surface spans -10 to 70 in x and y, and each drag
  // below begins on it. Without the trap command such a drag catches nothing.
  hand.AddSurface(Net(2, 2, {-10, -10, 1}, {8, 0, 0}, {0, 8, 0})); // under all points
  hand.Drag({5, 5, 0}, {15, 15, 0});
  EXPECT_EQ(owner.Caught(1), "");
  hand.Start("TrapSelect");
  VEXCommandHeader::Find("TrapSelectIntersect")->CancelCommand(); // not the one that runs
  hand.Drag({5, 5, 0}, {15, 15, 0});
  EXPECT_EQ(owner.Caught(1), "11");
  // A trap still running would replace the catch by 00 here.
  hand.Drag({-5, -5, 0}, {5, 5, 0});
  EXPECT_EQ(owner.Caught(1), "11"); // it was over
}

TEST_F(TrapSelection, ATrapCommandPicksNothingWhereItsRectangleBegins) {
  hand.AddSurface(Net(2, 2, {-10, -10, 1}, {8, 0, 0}, {0, 8, 0})); // under all points
  auto* command = new Picking;
  hand.Start(command);
  // In the second round 11 is caught already, and Control does not turn it off as it does in a
  // drag without the command.
  for (const VEXKeys keys : {VEXNoKey, VEXControl}) {
    hand.Start("TrapSelect");
    hand.Drag({5, 5, 0}, {15, 15, 0}, keys);
    EXPECT_EQ(owner.Caught(1), "11");
    EXPECT_EQ(command->picks, 0);
  }
  // Here the trap is ended by a click, which has to reach the picking command as well.
  hand.Start("TrapSelect");
  hand.Click({5, 5, 0});
  EXPECT_EQ(command->picks, 1) << "a click is no rectangle";
  hand.Click({5, 5, 0});
  EXPECT_EQ(command->picks, 2) << "the trap is over";
}

TEST_F(TrapSelection, ItFollowsTheViewAndGivesBackItsIndicator) {
  int mode = 0;
  VEXViewer* first = hand.View();
  EXPECT_EQ(first->GetIndicator(mode)->GetName(), VEXString("CPTrapIndicator"));
  // The indicator belongs to one view at a time: the first view falls back to its background
  // indicator and gets the trap's again when the second closes.
  hand.OpenView();
  EXPECT_EQ(first->GetIndicator(mode), first->GetBackgroundIndicator());
  EXPECT_EQ(hand.View()->GetIndicator(mode)->GetName(), VEXString("CPTrapIndicator"));
  hand.CloseView();
  EXPECT_EQ(first->GetIndicator(mode)->GetName(), VEXString("CPTrapIndicator"));
  hand.CloseEditor();
}

TEST_F(TrapSelection, AllShareOneUntilTheLastHasGone) {
  auto other = VEXVar<VEXKyCPTrapSelection>::Take(VEXKyCPTrapSelection::GetInstance());
  EXPECT_EQ(other, trap);
  Owner second(other);
  other->UpdateTrapSelection(1, &second, Net(3, 3));
  other->RemoveTrapSelection(&second);
  // Gives up one of two holds on the same object, so the trap must go on serving the first owner.
  other = nullptr;
  EXPECT_EQ(second.Caught(1), "unknown");
  EXPECT_EQ(owner.Caught(1), "");
  hand.Start("TrapSelect");
  trap->CleanUp();
  trap->CleanUp();
  EXPECT_EQ(owner.Caught(1), "unknown");
  // The old object is still held by the fixture, so its address cannot be reused and a different
  // pointer proves a new instance.
  const auto fresh = VEXVar<VEXKyCPTrapSelection>::Take(VEXKyCPTrapSelection::GetInstance());
  EXPECT_NE(fresh, trap);
}
