/*
 * Runs the same checks on many kinds of agent whose command object is used again after it has
 * ended. Each entry of the table tells how to make an agent and what the mouse has to do for it to
 * show something. KeptCommandScene counts what is drawn before the command starts, then brings the
 * agent to the point where it shows something and stops there. From that point the tests end the
 * command, start it again or start another one over it, and compare the drawing with the first
 * count.
 */
#include <gtest/gtest.h>

#include <map>

#include "Asking.h"
#include "SupportedCurves.h"
#include "VEXElementAndSupportSelAgent.h"
#include "VEXKyAutoDetectFeatureAgent.h"
#include "VEXKyBodyAcqu.h"
#include "VEXKyRemoteAndDirectWireAgent.h"
#include "VEXKyRemoteFeatureAgent.h"
#include "VEXKyRemotePointFeatureAgent.h"
#include "VEXKyTrapDlgAgent.h"
#include "VEXKyWireAndSupportFeatureAgent.h"

namespace {

// Hover needs only the pointer on the curve, Menu also a right click there, and Drag a button held
// down while the mouse moves.
enum Act { Hover, Menu, Drag };

struct Kind {
  const char* name;
  Act act;
  // Makes a new agent for each scene, since a scene has its own driver and some agents need its
  // factory or view.
  std::function<VEXDialogAgent*(VEXDriver&)> make;
};

const Kind kinds[] = {
    {"position", Hover, [](VEXDriver& hand) { return new VEXKyRemoteAcqu(hand.Factory(), "Agent", 0); }},
    {"chain", Hover, [](VEXDriver& hand) { return new VEXKyBodyAcqu(hand.Factory(), "Agent"); }},
    {"detected", Hover,
     [](VEXDriver&) { return new VEXKyAutoDetectFeatureAgent("Agent", VEXKyAutoDetectAcquType(0), 0x20000, 0, 0); }},
    {"remote", Hover,
     [](VEXDriver&) { return new VEXKyRemoteFeatureAgent("Agent", VEXKyAutoDetectAcquType(0), 0, 0, 0, 0x100000, 0); }},
    {"point", Hover, [](VEXDriver&) { return new VEXKyRemotePointFeatureAgent("Agent", 0x20000, 0, 0); }},
    {"wire", Hover, [](VEXDriver&) { return new VEXKyRemoteAndDirectWireAgent("Agent", 1); }},
    {"element", Menu,
     [](VEXDriver&) {
       return new VEXElementAndSupportSelAgent("Agent", VEXCurveOnSurfaces, 1 | 8, 0x100000, 0x820000, 0);
     }},
    {"wire with support", Menu,
     [](VEXDriver&) { return new VEXKyWireAndSupportFeatureAgent("Agent", 0x100000, 0, 1 | 8); }},
    {"rectangle", Drag, [](VEXDriver& hand) { return new VEXKyTrapDlgAgent(hand.View(), "Agent"); }}};

/// A curve on a sheet, and an agent whose command is kept after its end.
struct KeptCommandScene : SupportedCurves {
  explicit KeptCommandScene(const Kind& kind) {
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    Make(LineOn(sheet, 0.5), {sheet, AddSheet(150, 150, 20)});
    hand.Move(beside);
    // Counted with all objects in place and the pointer clear of them, but before the command
    // exists, so any difference later is due to the command.
    before = Drawn();
    command = new Asking(*kind.make(hand), [this] { ++values; });
    command->SetBehavior(0x20);
    command->SetStartMode(1);
    hand.Start(command);
    hand.Move({0, 20, 0});
    hand.Move(onCurve);
    if (kind.act == Menu)
      hand.RightClick(onCurve);
    if (kind.act == Drag) {
      // The button is left down on purpose; a test that goes on with this scene has to release it.
      hand.Down();
      hand.Move({40, 80, 0});
    }
  }
  // Only numbers are compared: an item that has merely moved to another place makes no difference.
  std::map<std::pair<int, unsigned>, int> Drawn() const { // by kind and colour
    std::map<std::pair<int, unsigned>, int> count;
    for (const VEXDrawnItem& item : hand.View()->GetDrawnItems())
      ++count[{item.kind, item.attributes.GetColor()}];
    return count;
  }

  const VEXSpot onCurve{0, 31, 0}, beside{300, 250, 0};
  VEXISpecObject_var sheet = AddSheet(-100, -100, 200);
  std::map<std::pair<int, unsigned>, int> before;
  Asking* command;
  int values = 0;
};

} // namespace

TEST(KeptCommandTest, ItsEndLeavesNothingAndTheNextStartTakesAPickAtOnce) {
  for (const Kind& kind : kinds) {
    SCOPED_TRACE(kind.name);
    KeptCommandScene scene(kind);
    // Makes sure that the agent has shown something, as otherwise the check after Escape would
    // prove nothing.
    EXPECT_NE(scene.Drawn(), scene.before);
    scene.hand.Escape();
    EXPECT_EQ(scene.Drawn(), scene.before);
    // Escape ended the command in the middle of the drag, so the button is released before the
    // next drag begins.
    if (kind.act == Drag)
      scene.hand.Up();
    scene.hand.Start(scene.command);
    // Set back after the start, so that only the pick below can raise it.
    scene.values = 0;
    if (kind.act == Drag)
      scene.hand.Drag({-50, -50, 0}, {50, 50, 0}, VEXNoKey, 1);
    else
      scene.hand.Click(scene.onCurve);
    EXPECT_GT(scene.values, 0);
  }
}

TEST(KeptCommandTest, WhatIsOnlyPointedAtIsNotMarkedWhileAnotherCommandRuns) {
  for (const Kind& kind : kinds) {
    if (kind.act != Hover)
      continue;
    SCOPED_TRACE(kind.name);
    KeptCommandScene scene(kind);
    // The kept command has not been ended by Escape here; the new one starts while the curve is
    // still pointed at.
    scene.hand.Start(new VEXStateCommand("Another"));
    EXPECT_EQ(scene.Drawn(), scene.before);
  }
}

TEST(KeptCommandTest, WhatWasPickedStaysPickedButNotPointedAtWhenTheMouseHasLeft) {
  for (const Kind& kind : kinds) {
    if (kind.act != Hover)
      continue;
    SCOPED_TRACE(kind.name);
    KeptCommandScene scene(kind);
    scene.hand.Escape();
    // The cast fits only agents derived from VEXPathElementAgent. A new Hover entry in the table
    // has to be one too, or agent is null below.
    auto* agent = dynamic_cast<VEXPathElementAgent*>(kind.make(scene.hand));
    scene.hand.Start(new Later(agent));
    scene.hand.Move(scene.onCurve);
    scene.hand.Click(scene.onCurve);
    scene.hand.Move(scene.beside);
    // The mark under the pointer goes when the mouse leaves, while the value stays, even after a
    // click on empty space.
    EXPECT_EQ(scene.hand.Editor()->GetPSO()->GetSize(), 0);
    scene.hand.Click(scene.beside); // perhaps for another agent
    EXPECT_TRUE(agent->GetValue());
  }
}
