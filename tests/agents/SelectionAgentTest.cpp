/*
 * Drives a selection agent with clicks on three curves and with its undo and redo, and compares
 * the highlighted curves, written as letters, with what is expected. Each pick that is taken runs
 * the callback, which notes what was deselected and then has the agent update the highlighted set
 * that Pick reads back. A separate test follows a tip that an agent writes while it checks the
 * path under the mouse.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <unistd.h>

#include "Asking.h"
#include "LifeCycleObject.h"
#include "VEXKySelectionAgent.h"

namespace {
/// Curves A, B and C below each other.
struct SelectionAgentTest : testing::Test {
  AgentTable table;
  VEXISpecObject_var curves[3];
  VEXKySelectionAgent* agent;
  std::string deselected;

  SelectionAgentTest() {
    for (int i = 0; i < 3; ++i)
      curves[i] = table.hand.AddCurve({{0, -50.0 * i, 0}, {100, -50.0 * i, 0}});
    agent = new VEXKySelectionAgent("Selection");
    table.Ask<VEXKySelectionAgent>(agent, [this](VEXKySelectionAgent& valued) {
      deselected = Names(valued.GetDeselectedElements());
      valued.UpdateHSO();
    });
  }
  // The letters come in the order of the set, not of the curves, so the expected strings also fix
  // the order of selection. A null set gives an empty string.
  std::string Names(VEXSO* elements) const {
    std::string names;
    for (int i = 1; elements && i <= elements->GetSize(); ++i)
      for (int c = 0; c < 3; ++c)
        if (VEXISpecObject_var(elements->GetElement(i)) == curves[c])
          names += static_cast<char>('A' + c);
    return names;
  }
  std::string Highlighted() const { return Names(table.hand.Editor()->GetHSO()); }
  std::string Pick(char curve, VEXKeys keys = VEXNoKey) {
    // A letter becomes the middle of its curve: 'C' gives (50, -100, 0).
    table.hand.Click({50, -50.0 * (curve - 'A'), 0}, keys);
    return Highlighted();
  }
};
} // namespace

TEST_F(SelectionAgentTest, APickReplacesTheSelectionAndWithControlItTogglesOneElement) {
  EXPECT_EQ(Pick('A', VEXControl), "A");
  EXPECT_EQ(Pick('B'), "B");
  EXPECT_EQ(deselected, "A");
  EXPECT_EQ(Pick('C', VEXControl), "BC");
  EXPECT_EQ(deselected, "");
  EXPECT_EQ(Pick('B', VEXControl), "C");
  EXPECT_EQ(deselected, "B");
}

TEST_F(SelectionAgentTest, AClickOnNothingEndsOnlyASelection) {
  // The place is 100 above curve A. With nothing selected there is nothing to end, so the click is
  // not taken.
  EXPECT_FALSE(table.IsTaken({50, 100, 0}));
  Pick('A');
  EXPECT_FALSE(table.IsTaken({50, 100, 0}, VEXControl));
  EXPECT_TRUE(table.IsTaken({50, 100, 0}));
  EXPECT_EQ(Highlighted(), "");
}

TEST_F(SelectionAgentTest, StepsAreUndoneAndRedone) {
  for (const char curve : {'A', 'B', 'C'})
    Pick(curve, VEXControl);
  VEXSO *other = nullptr, *present = nullptr;
  // An undo gives the step it goes back to in other and the one it leaves in present.
  agent->UndoSelection(other, present);
  EXPECT_EQ(Names(other), "AB");
  EXPECT_EQ(Names(present), "ABC");
  agent->UndoSelection(other, present);
  // The test calls no UpdateHSO here, so the highlight has to follow from the undo itself.
  EXPECT_EQ(Highlighted(), "A");
  agent->RedoSelection(other, present);
  EXPECT_EQ(Highlighted(), "AB");
  EXPECT_EQ(Pick('A', VEXControl), "B"); // the steps behind are gone
  // The steps are now A, AB and B, so three undos lead to the state before the first pick, which
  // is told by a null set.
  agent->UndoSelection(other, present);
  agent->UndoSelection(other, present);
  agent->UndoSelection(other, present);
  EXPECT_EQ(other, nullptr);
  EXPECT_EQ(Highlighted(), "");
  EXPECT_EQ(agent->GetNumberOfElementsInSO(), 0);
}

TEST_F(SelectionAgentTest, WhatWasRemovedMeanwhileDoesNotComeBack) {
  for (const char curve : {'A', 'B', 'C'})
    Pick(curve, VEXControl);
  LifeCycleObject_var(curves[0])->remove();
  VEXSO *other = nullptr, *present = nullptr;
  agent->UndoSelection(other, present);
  // The step gone back to was AB, but A no longer exists and has to be left out; the redo leaves
  // it out of ABC likewise.
  EXPECT_EQ(Highlighted(), "B");
  agent->RedoSelection(other, present);
  EXPECT_EQ(Highlighted(), "BC");
}

/// A small image.
struct Icon {
  // The process number keeps test programs that run at the same time from sharing a file.
  const std::string file =
      (std::filesystem::temp_directory_path() / ("tip-" + std::to_string(getpid()) + ".bmp")).string();
  Icon() {
    // A header of 54 bytes is followed by 16 rows of 16 pixels at 3 bytes each. That makes 48
    // bytes a row, a multiple of four, so the rows need no padding.
    std::string bytes(54 + 16 * 48, '\0');
    bytes[0] = 'B', bytes[1] = 'M', bytes[10] = 54, bytes[14] = 40, bytes[18] = bytes[22] = 16, bytes[26] = 1,
    bytes[28] = 24;
    std::ofstream(file, std::ios::binary) << bytes;
  }
  ~Icon() { std::filesystem::remove(file); }
};

TEST(SelectionTipTest, ATipStandsAtThePickUntilTheNextEventOrCommand) {
  struct Tipping : VEXKySelectionAgent {
    using VEXKySelectionAgent::VEXKySelectionAgent;
    // The file lives as long as the agent, so it is there whenever CheckPath writes a tip.
    Icon icon;
    VEXPathElement* CheckPath(VEXPathElement* path, int mode) override {
      WriteTip(path, icon.file.c_str(), "Tip");
      return VEXKySelectionAgent::CheckPath(path, mode);
    }
  };
  setenv("VEXVorlineTips_DEPRECATED", "1", 1);
  AgentTable table;
  table.hand.AddCurve({{0, 0, 0}, {100, 0, 0}});
  table.hand.Place(Elsewhere());
  // Gives the first pixel of the first text drawn, or nothing if no text is drawn.
  const auto find = [&table]() -> std::optional<VEXMathPoint> {
    for (const VEXDrawnItem& item : table.hand.View()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        return item.pixels[0];
    return {};
  };
  table.Ask(new Tipping("Selection"));
  table.hand.Move({50, 0, 0});
  const auto first = find();
  table.hand.Move({200, 200, 0});
  EXPECT_FALSE(find());
  table.hand.Move({90, 0, 0});
  const auto second = find();
  ASSERT_TRUE(first && second);
  // The mouse went from x = 50 to x = 90 in the part, so the tip has to move by the same 40,
  // turned by the placement. Only x and y of that way count on the screen.
  const VEXMathVector way = Elsewhere() * VEXMathVector(40, 0, 0);
  EXPECT_NEAR(std::hypot(second->x - first->x, second->y - first->y), std::hypot(way.x, way.y), 1.5);
  table.hand.Start(new VEXStateCommand("Another"));
  EXPECT_FALSE(find());
  unsetenv("VEXVorlineTips_DEPRECATED");
}
