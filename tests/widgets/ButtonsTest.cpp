/*
 * Drives icon boxes, single buttons, the orders dialog and a progress bar as a user would, and
 * checks their state and what they tell. The driver finds a widget by its name or icon, which is
 * why the helpers give every position of a box an icon name of its own. Values and witness.Heard
 * hand over what came since they were last asked, so an expectation covers only the steps after
 * the one before. A box needs its numbers and icons before Build, and later changes to them need
 * another Build.
 */
#include "Panel.h"
#include "VEXDlgCheckButton.h"
#include "VEXDlgProgress.h"
#include "VEXDlgSpinner.h"
#include "VEXKyDoubleClickPushButton.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyIconBox.h"
#include "VEXKyOrdersDialog.h"
#include "VEXKyProgressBar.h"
#include "VEXKyRadioHeader.h"
#include "VEXKyStatePushButton.h"

namespace {

VEXListValVEXString Icons(int count, const char* prefix = "I") {
  VEXListValVEXString names;
  for (int i = 0; i < count; ++i)
    names.Append(VEXString(prefix) + VEXString(i));
  return names;
}

/// Builds a box whose position i is called "I" and i.
VEXKyIconBox* MakeBox(VEXDialog* parent, short first, short inBox, bool firstDeselectable, bool boxDeselectable) {
  auto* box = new VEXKyIconBox(parent, "Box", 1, firstDeselectable, boxDeselectable);
  box->SetNumberOfButtons(first, inBox);
  box->SetResources(Icons(first + inBox), 0);
  EXPECT_EQ(box->Build(), S_OK);
  return box;
}

short Selected(const VEXKyIconBox* box) {
  // Starts from 99, which is no position of these boxes, so that a call that writes nothing is
  // noticed.
  short position = 99;
  box->GetSelectedButton(position);
  return position;
}

/// The positions that are on, as digits.
std::string On(const VEXKyIconBox* box) {
  std::string on;
  // Positions 0 to 8 keep to one digit each; the null check lets smaller boxes through.
  for (short i = 0; i < 9; ++i)
    if (const VEXDlgCheckButton* button = box->GetButton(i, 0); button && button->GetState() == VEXDlgCheck)
      on += std::to_string(i);
  return on;
}

using Ints = std::vector<int>;

} // namespace

TEST_F(Panel, AnIconBoxIsOneChoice) {
  NoteValues();
  // Position 0 is on in a new box, so a click on it tells nothing unless the first group can be
  // deselected, which gives -1. Positions count on through both groups: with 2 and 3 buttons, I3
  // is the second one of the palette.
  const struct {
    bool firstDeselectable, boxDeselectable;
    const char* clicked;
    std::string on;
    Ints told;
  } cases[] = {
      {false, false, "I1", "1", {1}},
      {false, false, "I0", "0", {}}, // stays on
      {true, false, "I0", "", {-1}},
      {false, false, "I3", "3", {3}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.clicked);
    VEXKyIconBox* box = MakeBox(panel, 2, 3, c.firstDeselectable, c.boxDeselectable);
    driver.Push(c.clicked);
    EXPECT_EQ(On(box), c.on);
    EXPECT_EQ(Values(), c.told);
    // The next box uses the same icon names, so the finished one is hidden first.
    box->SetVisibility(VEXDlgHide);
  }
  VEXKyIconBox* box = MakeBox(panel, 1, 3, false, false);
  driver.Push("I3");
  driver.Push("I3"); // the palette goes on, round its end
  // The palette holds positions 1 to 3, so the step after 3 leads to 1 and not to 0, which belongs
  // to the first group.
  EXPECT_EQ(Selected(box), 1);
  EXPECT_EQ(Values(), (Ints{3, 1}));
}

TEST_F(Panel, AChoiceByProgramTellsOnceOrChangesNothing) {
  NoteValues();
  VEXKyIconBox* box = MakeBox(panel, 4, 0, true, false);
  VEXRawCollint positions;
  // -1 and 99 are no positions of this box and must change nothing; 1 is disabled and refuses the
  // choice below.
  for (const int position : {-1, 1, 99})
    positions.Append(position);
  box->DisableButtons(positions);
  EXPECT_EQ(box->SetSelectedButton(3, 1), S_OK);
  EXPECT_EQ(Values(), Ints{3});
  EXPECT_EQ(box->SetSelectedButton(1, 1), E_FAIL);
  EXPECT_EQ(On(box) + std::to_string(Selected(box)), "33");
  EXPECT_EQ(box->SetSelectedButton(-1, 1), S_OK);
  EXPECT_EQ(box->SetSelectedButton(-1, 1), E_FAIL);
  EXPECT_EQ(On(box) + std::to_string(Selected(box)), "-1");
  EXPECT_EQ(Values(), Ints{-1});
}

TEST_F(Panel, APaletteGetsNewIconsAndMoreOfThem) {
  NoteValues();
  VEXKyIconBox* box = MakeBox(panel, 1, 1, false, false);
  VEXDlgCheckButton* kept = box->GetButton(0, 0);
  // Only the palette takes the new names: position 0 keeps its button and still answers to I0.
  // Building again and again must not make one click tell its value several times.
  for (int i = 0; i < 3; ++i) {
    box->SetResources(Icons(2, "New"), 1);
    EXPECT_EQ(box->Build(), S_OK);
  }
  EXPECT_EQ(box->GetButton(0, 0), kept);
  driver.Push("New1");
  driver.Push("I0");
  EXPECT_EQ(Values(), (Ints{1, 0})); // once each
  // The new numbers count from the next Build on; until then position 3 cannot be chosen.
  box->SetNumberOfButtons(1, 3);
  EXPECT_EQ(box->GetButton(1, 2), nullptr);
  EXPECT_EQ(box->SetSelectedButton(3, 0), E_FAIL);
  box->SetResources(Icons(4), 1);
  box->Build();
  EXPECT_EQ(box->SetSelectedButton(3, 0), S_OK);
  VEXKyIconBox empty(panel, "Empty", 0, 0, 0);
  EXPECT_EQ(empty.Build(), E_FAIL);
  empty.SetNumberOfButtons(2, 0);
  EXPECT_EQ(empty.Build(), E_FAIL);
}

TEST_F(Panel, ThePaletteStandsBehindTheFirstGroup) {
  auto* box = new VEXKyIconBox(panel, "Plain", 0, 0, 0);
  box->SetNumberOfButtons(2, 2);
  box->SetResources(Icons(4), 0);
  box->Build();
  // Two buttons of the first group and one child that holds the palette.
  ASSERT_EQ(box->GetChildren().size(), 3u);
  EXPECT_EQ(box->GetButton(2, 0)->GetParent(), box->GetChildren().back());
}

TEST_F(Panel, BuildingAnewKeepsTheChoice) {
  NoteValues();
  VEXKyIconBox* box = MakeBox(panel, 2, 3, true, false);
  // 1 lies in the first group and 3 in the palette. Both are chosen without notice, so the first
  // value told is that of the click on I0 below.
  for (const short selected : {1, 3}) {
    box->SetSelectedButton(selected, 0);
    box->SetResources(Icons(5), 1);
    box->Build();
    EXPECT_EQ(On(box), std::to_string(selected));
    EXPECT_EQ(Selected(box), selected);
  }
  // With three buttons and no palette there is no position 3 any more, so the choice falls back to
  // 0.
  box->SetNumberOfButtons(3, 0); // the icon that was in the palette first comes into the frame
  box->Build();
  EXPECT_EQ(On(box), "0");
  EXPECT_EQ(box->GetButton(2, 0)->GetParent(), box);
  driver.Push("I0");
  EXPECT_EQ(Values(), Ints{-1});
  box->GetButton(1, 0)->SetState(VEXDlgCheck, 0); // by somebody else
  // The button is already on when it is clicked, so the click turns it off and -1 is told, not 1.
  driver.Push("I1");
  EXPECT_EQ(Values(), Ints{-1});
}

TEST_F(Panel, OnlyADoubleClickTurnsTheButtonOn) {
  NoteValues();
  auto* button = new VEXKyDoubleClickPushButton(panel, "Button", 0);
  driver.Push("Button");
  EXPECT_EQ(button->GetState(), VEXDlgUncheck);
  EXPECT_EQ(Values(), Ints{0});
  driver.PushTwice("Button");
  EXPECT_EQ(button->GetState(), VEXDlgCheck);
  // Two zeros come before the 1 that the double click adds, so a listener must not take a 0 for
  // the end of the matter.
  EXPECT_EQ(Values(), (Ints{0, 0, 1}));
  button->SetState(VEXDlgUncheck, 1, 0);
  EXPECT_EQ(button->GetState(), VEXDlgUncheck);
  // The last argument makes this count as a double click, so the button goes on although
  // VEXDlgUncheck is passed.
  button->SetState(VEXDlgUncheck, 1, 1);
  EXPECT_EQ(button->GetState(), VEXDlgCheck);
  EXPECT_EQ(Values(), Ints{1});
}

TEST_F(Panel, AButtonGoesRoundItsStates) {
  NoteValues();
  auto* button = new VEXKyStatePushButton(panel, "Button", 0);
  button->SetIconNames(Icons(2));
  for (int i = 0; i < 3; ++i)
    driver.Push("Button");
  // States count from 1 and icons from 0: with two icons, three pushes lead from 1 to 2, back to 1
  // and to 2 again, and state 2 shows I1.
  EXPECT_EQ(Values(), (Ints{2, 1, 2}));
  EXPECT_EQ(Text(button->GetIconName()), "I1");
  short state = 0;
  // 3 lies beyond the two states, and the button is still in state 2 afterwards.
  button->SetState(3);
  button->GetState(state);
  EXPECT_EQ(state, 2);
  button->SetShortHelps({});
  driver.Push("Button");
  EXPECT_EQ(Values(), Ints{2});
}

TEST_F(Panel, OrdersChangeTogetherWhenLinked) {
  // Makes 12 the highest order, which is why 40 typed below ends as 12.
  VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetMaxOrderValue(12, 1);
  auto* orders = new VEXKyOrdersDialog(&witness, panel, 1, 1);
  orders->SetVisibility(VEXDlgShow);
  EXPECT_EQ(Text(driver.Widget("FrmU.labelU")->GetTitle()), "Order in U");
  int u = 0, v = 0, linked = -1;
  witness.Then([&](VEXCommand*, VEXNotification* notification) {
    if (const auto* link = dynamic_cast<VEXKyLinkOrderChkBNotification*>(notification))
      link->GetChkBState(linked);
  });
  driver.Type("_DegreeU", "5");
  orders->GetOrders(u, v);
  EXPECT_EQ(v, 2);
  driver.Push("LinkIcon");
  EXPECT_EQ(linked, 1);
  driver.Type("_DegreeV", "40");
  orders->GetOrders(u, v);
  EXPECT_EQ(u, 12);
  EXPECT_EQ(v, 12);
  // The last typing changed both linked orders but told of one spinner only.
  EXPECT_EQ(witness.Heard(),
            (Events{"PatchCreation VEXDlgSpinnerModifyNotification", "PatchCreation VEXKyLinkOrderChkBNotification",
                    "PatchCreation VEXDlgSpinnerModifyNotification"}));
  orders->SetSensitivityOfOrderUFrame(VEXDlgDisable);
  EXPECT_THROW(driver.Type("_DegreeU", "5"), std::runtime_error);
  // Unlinking also makes the U field usable again, so the next typing does not throw.
  orders->SetLinkOrderStatus(0);
  EXPECT_EQ(orders->GetLinkOrderStatus(), 0);
  driver.Type("_DegreeU", "5");
  witness.Heard();
  driver.Cancel();
  driver.Close();
  EXPECT_EQ(witness.Heard(),
            (Events{"PatchCreation VEXDlgDiaCANCELNotification", "PatchCreation VEXDlgWindCloseNotification"}));
}

TEST_F(Panel, ACurveHasOneOrder) {
  auto* orders = new VEXKyOrdersDialog(&witness, panel, 0, 0);
  orders->SetVisibility(VEXDlgShow);
  orders->SetVRange(3, 4);
  orders->SetURange(4, 4);
  orders->SetOrders(7, 7);
  orders->SetLinkOrderStatus(1);
  int u = 0, v = 9;
  orders->GetOrders(u, v);
  // Both orders in one number: U is 4, held by its range of 4 to 4 although 7 was set, and V is
  // overwritten with 0.
  EXPECT_EQ(u * 10 + v, 40);
  EXPECT_EQ(orders->GetLinkOrderStatus(), 0);
  EXPECT_EQ(orders->GetLinkOrderChkBNotification(), nullptr);
}

TEST_F(Panel, AProgressBarComesToItsEnd) {
  VEXKyProgressBar bar(nullptr, 200, 20, 0, 100, 10);
  for (int i = 0; i < 10; ++i)
    bar.IncrementProgress();
  EXPECT_EQ(driver.Widget<VEXDlgProgress>("Progress")->GetPosition(), 100);
}

TEST(RadioHeader, ItsCopyIsItsLike) {
  const auto header = VEXVar<VEXKyRadioHeader>::Take(new VEXKyRadioHeader("Analyse"));
  const auto copy = VEXVar<VEXCommandHeader>::Take(header->Clone());
  // The copy is held by its base type, so this shows that Clone kept the derived one.
  EXPECT_STREQ(copy->IsA(), "VEXKyRadioHeader");
  EXPECT_EQ(copy->GetName(), header->GetName());
  EXPECT_EQ(header->GetResourceFile(0), VEXString("VEXKyRadioHeader"));
}
