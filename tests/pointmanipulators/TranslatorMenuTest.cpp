/*
 * Checks the contextual menu of a point: which items it offers, how they are numbered and marked,
 * and what its owner hears when one is chosen. Menu::Read opens the menu and turns it into a short
 * string, while Menu::Choose picks an item and returns the notifications. Both click at the fixed
 * place where the constructor puts the point, so a test must not move it.
 */
#include "Translator.h"
#include "VEXDlgCheckItem.h"
#include "VEXDlgSeparatorItem.h"

namespace {

struct Menu : TranslatorHand {
  Menu() { Free({60, 20, 5}); }
  /// p push, c check, C checked, - greyed, | separator
  std::string Read() {
    hand.RightClick({60, 20, 5});
    std::string menu;
    for (VEXDlgMenuItem* item : hand.Menu()) {
      const auto* check = dynamic_cast<VEXDlgCheckItem*>(item);
      menu += dynamic_cast<VEXDlgSeparatorItem*>(item) ? '|'
              : !check                                 ? 'p'
              : check->GetState() == VEXDlgCheck       ? 'C'
                                                       : 'c';
      if (item->GetSensitivity() == VEXDlgDisable)
        menu += '-';
    }
    // The menu has to be closed again, as each call opens a new one.
    hand.LeaveMenu();
    return menu;
  }
  std::vector<std::string> Choose(const char* item) {
    hand.RightClick({60, 20, 5});
    // Forgets what the right click caused, so that only the choice and the closing of the menu are
    // returned.
    Heard();
    hand.Choose(item);
    return Heard();
  }
};

const std::string left = "VEXKyEndPreactivatePointTranslator"; // as the menu closes
const std::vector<std::string> chosen{"VEXKyContextualMenuNotification", left},
    deleted{"VEXKyContextualDestructionNotification", left};

} // namespace

TEST(TranslatorMenuTest, TheOwnersItemsKeepTheirNumbersAndMarks) {
  Menu s;
  EXPECT_EQ(s.Read(), "p|p");
  EXPECT_EQ(s.point->SetContextualMoveMenu(), S_OK);
  EXPECT_EQ(s.point->SetText("Always", 1, -1), 3);
  EXPECT_EQ(s.Choose("Always"), chosen);
  EXPECT_EQ(s.point->GetItemSelected(), 3);
  s.point->SetItemState(3, -1);
  // The state -1 greys the item but leaves its check mark.
  EXPECT_EQ(s.Read(), "p|p|pC-");
  EXPECT_EQ(s.point->RemoveContextualItem(), S_OK);
  EXPECT_EQ(s.point->RemoveContextualItem(), E_FAIL);
  // Once removed, the move item does not come back: the call answers S_FALSE and the menu stays
  // without it.
  EXPECT_EQ(s.point->SetContextualMoveMenu(), S_FALSE);
  EXPECT_EQ(s.Read(), "p|p|C-");
  s.point->SetState(VEXKyPointTranslator::OffersDrop, 0, 1);
  EXPECT_EQ(s.Read(), "p|p-|C-");
}

TEST(TranslatorMenuTest, TenItemsFitAndOrdinaryOnesNeitherDeleteNorDrop) {
  Menu s;
  EXPECT_EQ(s.point->SetContextualDeleteMenu(), S_OK);
  EXPECT_EQ(s.point->SetContextualDeleteMenu(), S_FALSE);
  EXPECT_EQ(s.Choose("PointTranslatorItem2"), deleted);
  s.point->CleanItems();
  // Item 0 outlives CleanItems, so the owner gets the numbers 1 to 9, and a tenth text is refused
  // with -1.
  for (int i = 1; i < 10; ++i)
    EXPECT_EQ(s.point->SetText("More", 0, -1), i);
  EXPECT_EQ(s.point->SetText("Too much", 0, -1), -1);
  EXPECT_EQ(s.point->SetContextualDeleteMenu(), E_FAIL);
  EXPECT_EQ(s.Read(), "p|ppppppppp");
  // These numbers belonged to the drop and delete items before CleanItems; now they must send the
  // ordinary notification.
  for (const char* item : {"PointTranslatorItem1", "PointTranslatorItem2"})
    EXPECT_EQ(s.Choose(item), chosen);
}

TEST(TranslatorMenuTest, AfterItsMenuThePointIsLeft) {
  Menu s;
  s.hand.RightClick({84, 20, 5});
  s.Heard();
  s.hand.LeaveMenu();
  s.hand.Move({-150, -150, 0});
  EXPECT_EQ(s.Heard(), std::vector<std::string>{left});
}
