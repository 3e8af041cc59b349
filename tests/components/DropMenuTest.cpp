/*
 * Checks the context menu that a manipulator offers on the pieces of a representation. The fixture
 * shows two lines, gives the manipulator two lists of orders and turns the notification its father
 * hears into a string of class, order and piece.
 */
#include "Placement.h"
#include "VEX2DBagRep.h"
#include "VEX3DLineRep.h"
#include "VEXDriver.h"
#include "VEXKy3DISO.h"
#include "VEXKyLocalRep.h"
#include "VEXKyMAManipulator.h"
#include "VEXWitness.h"

namespace {

/// Lines along X, one every 50 mm upwards.
struct Lines : VEXKyLocalRep {
  // AddOwn makes a line one of the numbered pieces, counted from 0.
  explicit Lines(int count) {
    for (int i = 0; i < count; ++i)
      AddOwn(new VEX3DLineRep(VEXMathPointf(-100, 50.f * i, 0), VEXMathPointf(100, 50.f * i, 0)));
  }
};

struct DropMenu : testing::Test {
  DropMenu() {
    hand.Editor()->GetISO()->AddElement(VEXKy3DISO_var::Take(new VEXKy3DISO(lines)));
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    orders.SetFather(&ear);
    orders.SetRep(lines);
    Offer({"Move", "Copy"}, 1);
    Offer({"Drop"}, 2);
    // Ignores notifications that carry no value, so only chosen orders are recorded.
    ear.Then([this](VEXCommand*, VEXNotification* told) {
      if (const auto* order = dynamic_cast<VEXKyNotification*>(told))
        heard = std::string(told->IsA()) + ' ' + std::to_string(order->GetValue()) + ' ' +
                std::to_string(VEXIntOfData(order->GetData()));
    });
  }
  // Replaces the whole list; the first and second list lead to different notification classes.
  void Offer(std::initializer_list<const char*> titles, int list) {
    VEXListValVEXUnicodeString all;
    for (const char* title : titles)
      all.Append(title);
    orders.SetContextualMenuItems(all, list);
  }
  // Clears what was heard while returning it, so an order that isn't told gives an empty string
  // and not the previous one.
  std::string Choose(double y, const char* title) {
    hand.RightClick({0, y, 0});
    hand.Choose(title);
    return std::exchange(heard, "");
  }

  VEXDriver hand;
  VEXWitness ear;
  Lines* lines = new Lines(2);
  VEXKyMAManipulator orders;
  std::string heard;
};

} // namespace

TEST_F(DropMenu, TheFatherHearsWhichOrderIsForWhichPiece) {
  // Orders count from 1 within their own list and pieces from 0: "Copy" on the line at 50 is order
  // 2 on piece 1.
  EXPECT_EQ(Choose(0, "Move"), "VEXKyMAManipDropNotification 1 0");
  EXPECT_EQ(Choose(50, "Copy"), "VEXKyMAManipDropNotification 2 1");
  EXPECT_EQ(Choose(50, "Drop"), "VEXKyMAManipNotification 1 1");
  // Added as a plain child and not with AddOwn, so it has no number and is told as -1.
  auto* foreign = new VEX3DLineRep(VEXMathPointf(-100, -50, 0), VEXMathPointf(100, -50, 0));
  lines->AddChild(foreign);
  EXPECT_EQ(Choose(-50, "Move"), "VEXKyMAManipDropNotification 1 -1");
  EXPECT_TRUE(VEXKyMAManipNotification().IsAKindOf("VEXBaseUnknown"));
  EXPECT_FALSE(VEXKyMAManipNotification().IsAKindOf("VEXKyNotification"));
}

TEST_F(DropMenu, TheItemsAreThoseOfNow) {
  std::vector<std::string> names;
  // Opening the menu twice must not pile up the items of the first time.
  for (int time = 0; time < 2; ++time) {
    hand.RightClick({0, 0, 0});
    names.clear();
    for (const VEXDlgMenuItem* item : hand.Menu())
      names.push_back(item->GetName().ConvertToChar());
    hand.LeaveMenu();
  }
  EXPECT_EQ(names, (std::vector<std::string>{"DropContext1", "DropContext2", "SeparatorContext", "DropContext"}));
  // With the second list empty its separator goes, too, and two of the four items remain.
  Offer({}, 2);
  hand.RightClick({0, 0, 0});
  EXPECT_EQ(hand.Menu().size(), 2u);
  hand.LeaveMenu();

  // A flat representation has no pieces in space, so no menu is offered.
  VEX2DBagRep flat;
  orders.SetRep(&flat);
  hand.RightClick({0, 0, 0});
  EXPECT_TRUE(hand.Menu().empty());
}
