/*
 * These tests check the sections dialog as a host for the frames of further analyses and as a pair
 * of switches. Frames added to it share a tab container with the planes frame, which stands
 * directly in the panel when it is alone. The switches can be worked by button or by context menu,
 * and both ways must report the same change.
 */
#include <gtest/gtest.h>

#include "VEXDlgContextualMenu.h"
#include "VEXDriver.h"
#include "VEXFrmWindow.h"
#include "VEXKyBaseDialog.h"
#include "VEXWitness.h"

namespace {

class SectionPanel : public testing::Test {
protected:
  void Open(int offered) {
    panel = new VEXKyBaseDialog(window, "Sections", planes, offered);
    panel->SetFather(&command);
    panel->SetVisibility(VEXDlgShow);
    command.Then([this](VEXCommand*, VEXNotification* notification) {
      // Other notifications of the panel are passed over; the record holds only switches that
      // changed.
      if (notification != panel->GetValueChangedNotif())
        return;
      VEXKyDlgObjectName name;
      panel->GetValueChangedNotif()->GetDlgObjectName(name);
      told.emplace_back(name, panel->GetValueChangedNotif()->GetValue());
    });
  }
  VEXDlgFrame* Add(const char* name, int analysis) {
    auto* frame = new VEXDlgFrame(window, name);
    panel->AddFrame(frame, analysis);
    return frame;
  }
  /// What is on the pages, the selected one with a star.
  std::string Pages(int selected) {
    // A page is named after its first child. Without a tab container the result is empty.
    panel->UpdateDialogBox(selected);
    std::string all;
    for (VEXDialog* child : panel->GetChildren())
      if (auto* container = dynamic_cast<VEXDlgTabContainer*>(child))
        for (VEXDialog* page : container->GetChildren())
          all += std::string(page->GetChildren().at(0)->GetName().ConvertToChar()) +
                 (page == container->GetSelectedPage() ? "* " : " ");
    return all;
  }
  unsigned long StateOf(const char* button) { return hand.Widget<VEXDlgCheckButton>(button)->GetState(); }

  VEXDriver hand;
  VEXWitness command;
  VEXDialog* window = VEXApplicationFrame::GetFrame()->GetMainWindow();
  VEXDlgFrame* planes = new VEXDlgFrame(window, "Planes");
  VEXKyBaseDialog* panel = nullptr;
  std::vector<std::pair<int, int>> told; // which, and whether it is on
};

} // namespace

TEST_F(SectionPanel, FurtherAnalysesComeAndGoOnTabs) {
  Open(3);
  EXPECT_EQ(Pages(-1), "");
  VEXDlgFrame *combs = Add("Combs", 1), *connections = Add("Connections", 2);
  EXPECT_EQ(Pages(1), "Planes Combs* Connections ");
  EXPECT_EQ(Pages(0), "Planes* Combs Connections ");
  // With -1 the last page is selected, as with a number past the end further down.
  EXPECT_EQ(Pages(-1), "Planes Combs Connections* ");
  panel->RemoveFrame(combs);
  EXPECT_EQ(Pages(1), "Planes Connections* ");
  // RemoveFrame takes the frame out without destroying it, so it can be added again.
  EXPECT_FALSE(combs->IsEnding());
  // With this frame gone the planes are alone, so the tabs vanish and the planes frame returns to
  // the panel.
  connections->RequestDelayedDestruction(); // by its analysis, before anybody said so here
  EXPECT_EQ(Pages(1), "");
  EXPECT_EQ(planes->GetParent(), panel);
  panel->AddFrame(combs, 1);
  EXPECT_EQ(Pages(2), "Planes Combs* ");
  panel->RemoveFrame(combs);
  // Even the frame given at construction may be destroyed first.
  planes->RequestDelayedDestruction();
  EXPECT_EQ(Pages(0), "");
  combs->RequestDelayedDestruction();
}

TEST_F(SectionPanel, ButtonsAndMenuAgree) {
  Open(3);
  panel->SetParameters(1, 0);
  EXPECT_EQ(StateOf("PorcupineCurvature"), VEXDlgCheck);
  hand.Push("CurveConnectChecker");
  auto* menu = new VEXDlgContextualMenu(panel, "Menu");
  menu->PopUp([&] { panel->AnalysisCtxMenuCB(menu, nullptr, nullptr); }, [] {});
  ASSERT_EQ(hand.Menu().size(), 2u);
  hand.Choose("PorcupineCurvature");
  EXPECT_EQ(StateOf("PorcupineCurvature"), VEXDlgUncheck);
  hand.Push("PorcupineCurvature");
  // The button gives {2, 1}, the menu {1, 0} and the last push {1, 1}. SetParameters is not
  // reported.
  EXPECT_EQ(told, (std::vector<std::pair<int, int>>{{2, 1}, {1, 0}, {1, 1}}));
}
