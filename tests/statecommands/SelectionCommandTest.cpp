#include "LifeCycleObject.h"
#include "PickingCommand.h"
#include "VEXCommandSelector.h"
#include "VEXEventScope.h"
#include "VEXKyDlgSelectorNotifications.h"

TEST_F(SelectionCommandTest, EachPickIsOneStepBackAndForth) {
  Start();
  EXPECT_EQ(InOrder({Pick('a'), Pick('b'), Pick('a', VEXControl), Pick('b', VEXControl)}), "1a 1b 1ba 1a ");
  EXPECT_EQ(InOrder({Pick('.', VEXControl), Pick('s'), Pick('.')}), "1 ") << "neither Control nor a sheet empties it";
  EXPECT_EQ(InOrder({Undo(), Undo(), Undo(), Undo(), Undo()}), "1a* 1ba* 1b* 1a* 1* ");
  EXPECT_THROW(Undo(), std::runtime_error) << "what was there before the command stays";
  Pick('.');
  EXPECT_THROW(Undo(), std::runtime_error) << "nothing was there to be emptied";
  EXPECT_EQ(InOrder({Redo(), Redo(), Pick('c'), Undo()}), "1a* 1b* 1c 1b* ");
}

TEST_F(SelectionCommandTest, StatesFollowTheFieldsAndUndo) {
  Start();
  EXPECT_EQ(InOrder({AskFor(1), AskFor(3), Pick('a'), AskFor(2), Pick('a'), Pick('s')}), "1a to2 2s ");
  EXPECT_EQ(GetFeature(hand.Editor()->GetCSO()->GetElement(1)), elements[3]);
  EXPECT_EQ(InOrder({Undo(), Undo()}), "2* to1u ");
  EXPECT_EQ(GetFeature(hand.Editor()->GetCSO()->GetElement(1)), elements[0]);
  EXPECT_EQ(InOrder({Pick('b'), Undo(), Redo()}), "1b 1a* 1b* ");
  EXPECT_EQ(InOrder({AskFor(2), Undo(), Redo()}), "to2 to1u to2r ");
  Features other;
  other.Append(elements[3]);
  EXPECT_EQ(command->SetSelection(1, other, {}), S_OK);
  EXPECT_EQ(hand.Editor()->GetCSO()->GetSize(), 0) << "that of another state is not shown";
  command->mayLeave = false;
  EXPECT_EQ(AskFor(1), "to2 ");
  command->mayLeave = true;
  EXPECT_EQ(AskFor(1), "to1 ");
}

TEST_F(SelectionCommandTest, ItsListAddsReplacesAndRemoves) {
  Start();
  Pick('a');
  Send<VEXKyDlgSelectorOpenEventNotification>();
  EXPECT_EQ(Pick('b'), "1ab ");
  Send<VEXKyDlgSelectorReplaceElemEventNotification>([](auto& replaced) { replaced.SetReplacedElementPosition(1); });
  EXPECT_EQ(InOrder({Pick('c'), Undo(), Redo(), Pick('a')}), "1cb 1ab* 1cb* 1cba ");
  const auto keep = [this](const std::vector<int>& kept) {
    return Send<VEXKyDlgSelectorRemoveElemEventNotification>([&](auto& removed) {
      Features list;
      for (const int i : kept)
        list.Append(elements[static_cast<std::size_t>(i)]);
      removed.SetListOfSpecToKeep(list);
    });
  };
  EXPECT_EQ(InOrder({keep({2, 0}), keep({}), Undo(), Undo()}), "1ca 1 1ca* 1cba* ");
  Send<VEXKyDlgSelectorCloseEventNotification>();
  EXPECT_EQ(Pick('b'), "1b ");
}

TEST_F(SelectionCommandTest, WhatFailsInItIsToldAndItGoesOn) {
  const struct {
    unsigned flags; // with approximation c is converted first
    const char *failing, *undone;
  } cases[] = {{0, "selected", "1c* 1a* "},
               {Picking::WithApproximation, "selected", "1n* 1a* "},
               {Picking::WithApproximation, "choice", "1a* 1* "}, // c was never taken
               {Picking::WithApproximation, "conversion", "1a* 1* "}};
  for (const auto& [flags, failing, undone] : cases) {
    Start(flags);
    Pick('a');
    hand.Messages();
    command->failing = failing;
    Pick('c');
    ASSERT_FALSE(hand.Messages().empty());
    EXPECT_EQ(Pick('b'), "1b ");
    EXPECT_EQ(InOrder({Undo(), Undo()}), undone);
    command->failing = "state";
    AskFor(2);
    EXPECT_EQ(Pick('s'), "2s ");
    command->failing = "ok";
    hand.OK("Panel");
    EXPECT_TRUE(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand()) << "nothing put in is lost";
    hand.OK("Panel");
    EXPECT_FALSE(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand());
  }
}

TEST_F(SelectionCommandTest, NothingStaysHighlightedAndAKeptCommandBeginsAnew) {
  constexpr std::uint64_t keptAfterEnd = 0x20;
  Start(0, keptAfterEnd);
  Pick('a');
  command->SetStartMode(1);
  AskFor(2);
  Pick('s');
  hand.OK("Panel");
  EXPECT_EQ(hand.Editor()->GetHSO()->GetSize(), 0);
  ASSERT_EQ(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand(), nullptr);
  hand.Start(command);
  Told();
  EXPECT_EQ(Pick('b'), "1b ");
  {
    const VEXEventScope act;
    LifeCycleObject_var(elements[2])->remove();
  }
  EXPECT_EQ(Undo(), "") << "nobody has used the second field again";
}
