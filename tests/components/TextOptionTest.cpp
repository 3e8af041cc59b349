/*
 * Exercises a text in the view that steps through a list of items when clicked and offers them in
 * a context menu. Each test builds a scene from a simulated mouse, a listener that is the text's
 * father, and the text itself. It then acts on them and reads the drawn items or the notifications
 * heard. An empty string from the scene means that no text is drawn.
 */
#include <gmock/gmock.h>

#include "Placement.h"
#include "VEXDriver.h"
#include "VEXIKyBaseComponentManipulator.h"
#include "VEXIKyInteractor.h"
#include "VEXKy3DTextOption.h"
#include "VEXWitness.h"

using testing::ElementsAre;

namespace {

const VEXUnicodeString items[] = {"one", "two", "three", "four", "five", "six", "seven", "eight", "nine", "ten"};
const VEXUnicodeString words[] = {"1st", "2nd"};

struct TextOptionScene {
  explicit TextOptionScene(int count, unsigned char checkItems = 0, const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    hand.Look(placement * VEXMathDirection(0, 0, -1), placement * VEXMathDirection(0, 1, 0));
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    tag = new VEXKy3DTextOption(&ear, {40, 30, 0}, count, items, 1, 1, 0, VEXBottomLeft, 1, checkItems);
  }
  // Looks the text up afresh at each call and gives null when none is drawn, so a caller that
  // reads through it must know the text is visible.
  const VEXDrawnItem* Text() const {
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        return &item;
    return nullptr;
  }
  std::string Shown() const { return Text() ? Text()->text.ConvertToChar() : ""; }
  std::string Click(VEXKeys keys = VEXNoKey) {
    hand.Click({40, 30, 0}, keys);
    return Shown();
  }
  std::vector<std::string> Told() {
    std::vector<std::string> told;
    // The searched text is 18 characters long, so a name ending in VEXKy3DTextOptionModified is
    // told as "Modified"; anything else heard is passed over.
    for (const std::string& each : ear.Heard())
      if (const std::size_t at = each.find(" VEXKy3DTextOption"); at != std::string::npos)
        told.push_back(each.substr(at + 18));
    return told;
  }
  VEXDriver hand;
  VEXWitness ear;
  VEXKy3DTextOption* tag;
};

} // namespace

TEST(TextOptionTest, ClicksStepRoundWithinTheLimits) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    TextOptionScene scene(5, 0, placement);
    EXPECT_EQ(scene.Click(), "two");
    EXPECT_THAT(scene.Told(), ElementsAre("Preactivated", "Modified", "Selected"));
    EXPECT_TRUE(scene.tag->IsOutputSet());
    scene.tag->SetMinMaxIndex(1, 3);
    // With limits 1 to 3, stepping back from "two" at index 1 wraps to "four" at 3, and the next
    // click goes on from 3 to 1.
    EXPECT_EQ(scene.Click(VEXShift), "four");
    EXPECT_EQ(scene.Click(VEXControl), "two");
    EXPECT_TRUE(scene.tag->IsCTRLKeyPressed());
    EXPECT_FALSE(scene.tag->IsSHIFTKeyPressed());
    scene.tag->SetMinMaxIndex(-1, -1);
    // An index past the end acts like the last one: the next click comes round to "one".
    scene.tag->SetItemSelected(99, 1);
    EXPECT_EQ(scene.Click(), "one");

    scene.tag->SetPosition({-60, 80, 0}, 1);
    // The view's centre is pixel 400, 300 and pixel y grows downwards, so -60 and 80 give 400 - 60
    // = 340 and 300 - 80 = 220.
    EXPECT_NEAR(scene.Text()->pixels[0].x, 340, 0.1);
    EXPECT_NEAR(scene.Text()->pixels[0].y, 220, 0.1);
  }
}

TEST(TextOptionTest, ItLightsUpUnderTheMouse) {
  TextOptionScene scene(1);
  scene.hand.Move({40, 30, 0});
  EXPECT_EQ(scene.Text()->attributes.GetColor(), 251u);
  scene.hand.Move({5, 5});
  EXPECT_EQ(scene.Text()->attributes.GetColor(), 253u);
  scene.tag->SetColor(240); // seen at once
  EXPECT_EQ(scene.Text()->attributes.GetColor(), 240u);
  VEXMathDirection up(0, 1, 0);
  const double before = scene.Text()->pixels[0].y;
  scene.tag->SetShiftDirection(up, 10);
  EXPECT_NEAR(scene.Text()->pixels[0].y, before - 40, 0.01);
}

TEST(TextOptionTest, FewerItemsOrWordsLeaveNoGap) {
  TextOptionScene scene(5);
  scene.tag->SetItemSelected(4, 1);
  // Index 4 is gone with only two items left, so the choice falls back to the last, "two".
  scene.tag->SetTextItems(2, items, 1);
  EXPECT_EQ(scene.Shown(), "two");
  scene.tag->SetShortText(3, words, 1); // not as many as there are items
  EXPECT_EQ(scene.Shown(), "two");
  scene.tag->SetShortText(2, words, 1);
  EXPECT_EQ(scene.Shown(), "2nd");
  // Two words don't match four items, so the items' own texts are shown again.
  scene.tag->SetTextItems(4, items, 1);
  scene.tag->SetItemSelected(3, 1);
  EXPECT_EQ(scene.Shown(), "four");
  scene.tag->SetTextItems(0, nullptr, 1);
  EXPECT_EQ(scene.Shown(), "");
}

TEST(TextOptionTest, TheOnlyItemStaysWhateverIsChosen) {
  TextOptionScene scene(3);
  scene.hand.RightClick({40, 30, 0});
  scene.tag->SetTextItems(1, items, 1); // the menu is older
  // The open menu still lists three items, so the choice must not reach past the one that is left.
  scene.hand.Choose("three");
  EXPECT_EQ(scene.Shown(), "one");
  scene.tag->SetMinMaxIndex(-1, -5);
  EXPECT_EQ(scene.Click(VEXShift), "one");
  EXPECT_EQ(scene.tag->GetItemSelected(), 0);
}

TEST(TextOptionTest, ItsOwnerMayEndItWhereItIsTold) {
  for (const bool byMenu : {false, true}) {
    TextOptionScene scene(3);
    // The text is asked to end while its own notification is still being handled. Afterwards the
    // test goes through the mouse and the view and no longer calls the tag.
    scene.ear.Then([&](VEXCommand* from, VEXNotification* told) {
      if (from == scene.tag && told->IsAKindOf("VEXKy3DTextOptionModified"))
        from->RequestDelayedDestruction();
    });
    scene.hand.RightClick({40, 30, 0});
    byMenu ? scene.hand.Choose("three") : scene.hand.LeaveMenu();
    if (!byMenu)
      scene.Click();
    EXPECT_EQ(scene.Shown(), "");
  }
}

TEST(TextOptionTest, TheSettingsAndItsOwnerShowIt) {
  TextOptionScene scene(5);
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  scene.tag->SetShowMode(1); // there is no kind to ask the settings for
  EXPECT_EQ(scene.Shown(), "one");
  scene.tag->SetDashboardReaction(0x200);
  settings->SetOrderShowMode(0, 1);
  // Hidden by the setting, the text doesn't react to the click either, so the choice stays at 0.
  EXPECT_EQ(scene.Click(), "");
  EXPECT_EQ(scene.tag->GetItemSelected(), 0);
  settings->SetOrderShowMode(1, 1);
  EXPECT_EQ(scene.Shown(), "one");

  const VEXIKyInteractor_var interactor(scene.tag);
  ASSERT_TRUE(interactor);
  interactor->Disable(nullptr, nullptr);
  // While the text is disabled, even a setting that allows it doesn't bring it back. This call
  // also leaves the shared setting at 1.
  settings->SetOrderShowMode(1, 1);
  EXPECT_EQ(scene.Shown(), "");
  interactor->Enable(nullptr, nullptr);
  EXPECT_EQ(scene.Shown(), "one");

  const VEXIKyBaseComponentManipulator_var component(scene.tag);
  ASSERT_TRUE(component);
  EXPECT_EQ(component->SetShowMode(0, 0x20, 0, 0), E_FAIL) << "it is no continuity";
  EXPECT_EQ(scene.Shown(), "one");
  EXPECT_EQ(component->SetShowMode(0, 0x200, 0, 0), S_OK);
  EXPECT_EQ(scene.Shown(), "");
}

TEST(TextOptionTest, TheMenuOffersWhatMayBeChosen) {
  TextOptionScene scene(5);
  scene.tag->SetMinMaxIndex(1, 4);
  scene.tag->SetItemState(3, 0);
  scene.hand.RightClick({40, 30, 0});
  std::vector<bool> open;
  for (const VEXDlgMenuItem* item : scene.hand.Menu())
    open.push_back(item->GetSensitivity() == VEXDlgEnable);
  // Index 0 lies below the limits and 3 is switched off; the limits themselves, 1 and 4, may be
  // chosen.
  EXPECT_THAT(open, ElementsAre(false, true, true, false, true));
  scene.Told();
  scene.hand.Choose("three");
  EXPECT_EQ(scene.Shown(), "three");
  EXPECT_THAT(scene.Told(), ElementsAre("Modified", "Selected"));
}

TEST(TextOptionTest, CheckItemsStandInGroups) {
  TextOptionScene scene(10, 1);
  VEXRawCollint checked;
  checked.Append(5);
  const auto names = [&](int mode) {
    scene.tag->SetBreakOptions(mode, checked);
    scene.hand.RightClick({40, 30, 0});
    std::string all;
    // A name that begins with S is taken for a separator; from the others the fourth character is
    // read, the item's index, which stays one digit with ten items.
    for (const VEXDlgMenuItem* item : scene.hand.Menu())
      all += *item->GetName().ConvertToChar() == 'S' ? '|' : item->GetName().ConvertToChar()[3];
    scene.hand.LeaveMenu();
    return all;
  };
  EXPECT_EQ(names(0), "0123|456789");
  EXPECT_EQ(names(2), "0123|456|789");
  scene.tag->SetNoSeperatorInContextualMenu();
  EXPECT_EQ(names(2), "0123456789");

  int told = -1;
  scene.ear.Then([&](VEXCommand*, VEXNotification* notification) {
    if (const auto* toggled = dynamic_cast<VEXKy3DTextOptionContext*>(notification))
      told = toggled->GetValue();
  });
  scene.hand.RightClick({40, 30, 0});
  scene.hand.Choose("seven");
  EXPECT_EQ(told, 6);
}
