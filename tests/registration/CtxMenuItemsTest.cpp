/*
 * Drives the context menu entries of a selector and the creation of such entries through their
 * instance maker. The first test opens the menu over a field, chooses an entry by its title and
 * reads the notification that reaches the panel's father. The second makes two entries by hand and
 * checks that they share no notification and take over the object they are given.
 */
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXFillDictionary.h"
#include "VEXFrmDialog.h"
#include "VEXGuiCommandStackNotification.h"
#include "VEXKyCompassSelectionNotification.h"
#include "VEXKyCtxMenuItems.h"
#include "VEXPHKUISelector.h"
#include "VEXWitness.h"

TEST(CtxMenuItemsTest, TheMenuOfASelectorOffersThemByTheNamesOfTheirClasses) {
  VEXWitness witness;
  VEXDriver hand;
  auto* panel = new VEXFrmDialog(nullptr, "Panel", VEXDlgDiaOK);
  panel->SetFather(&witness);
  panel->SetVisibility(VEXDlgShow);
  const auto item = [](const char* className) { return VEXGuiContextualMenuData(nullptr, "", className, "", ""); };
  new VEXPHKUISelector(panel, "Field", 0,
                       item("VEXKy3DCurveCtxMenu") | item("VEXKyCompassDirectionCtxMenu") |
                           item("VEXKyIsoparamCurveCtxMenu"));
  // Never cleared between the cases: as their expected texts all differ, a choice that sends
  // nothing leaves the previous text and fails.
  std::string heard;
  witness.Then([&](VEXCommand*, VEXNotification* told) {
    if (const auto* creation = dynamic_cast<VEXGuiCommandStackNotification*>(told))
      heard = std::string(creation->GetInfo()->GetStartUp().ConvertToChar()) + ' ' +
              creation->GetInfo()->GetStackItem().ConvertToChar() + ' ' +
              std::to_string(creation->GetInfo()->GetCreationMode());
    else if (dynamic_cast<VEXKyCompassSelectionNotification*>(told))
      heard = "compass";
  });
  const struct {
    const char *title, *heard;
  } cases[] = {{"Create 3D Curve", "Ky3DCurveFeature VEXKy3DCurveFeatureName 0"},
               {"Compass Direction", "compass"},
               {"Create Isoparametric Curve", "KyIsoparamCurveFeature VEXKyIsoparamCurveFeatureName 0"}};
  for (const auto& c : cases) {
    hand.RightClick("Field");
    EXPECT_EQ(hand.Menu().size(), 3u);
    hand.Choose(c.title);
    EXPECT_EQ(heard, c.heard);
  }
}

TEST(CtxMenuItemsTest, EachIsItsOwnAndReleasesWhatItWasGiven) {
  VEXKyIsoparamCurveCtxMenuInstance maker;
  // Without a place for the result the maker has to report failure and not write through null.
  EXPECT_EQ(maker.CreateInstance(nullptr), E_FAIL);
  VEXVar<VEXKyIsoparamCurveCtxMenu> items[2];
  for (auto& item : items) {
    void* made = nullptr;
    EXPECT_EQ(maker.CreateInstance(&made), S_OK);
    // The void pointer is read as VEXBaseUnknown first, since a direct cast to the entry would
    // skip any pointer adjustment between the two types.
    item = VEXVar<VEXKyIsoparamCurveCtxMenu>::Take(
        static_cast<VEXKyIsoparamCurveCtxMenu*>(static_cast<VEXBaseUnknown*>(made)));
  }
  VEXNotification *first = nullptr, *second = nullptr;
  items[0]->GetNotification(first);
  items[1]->GetNotification(second);
  EXPECT_NE(first, second);
  VEXBaseUnknown* given = new VEXKyCompassSelectionNotification; // its reference goes with the item, or it leaks
  items[0]->SetContextObject(given);
}
