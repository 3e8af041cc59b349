/*
 * Tests how a state command begins, ends and cleans up after itself: its panel, the settings it
 * changes, the features it made, the selection, and the part that is in front. A command reports
 * its life as a string of words such as "pick ok gone ", and reading it by Tell also clears it, so
 * each comparison covers just what happened since the last one. TwoParts adds a second document
 * with a window of its own, to show into which part a later command draws. Counts of children are
 * compared with a number taken beforehand, since the fixture already puts a curve into the part.
 */
#include <gmock/gmock.h>

#include "SweepCommand.h"
#include "VEXCommandSelector.h"
#include "VEXEventScope.h"
#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"
#include "VEXGeoFactory.h"
#include "VEXIDescendants.h"
#include "VEXIPrtManagement.h"
#include "VEXIVisProperties.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXLine.h"

namespace {

class BaseStateCommand : public testing::Test {
protected:
  BaseStateCommand() {
    SweepCommand::Tell(); // what others left
    hand.Scale(0.1);
    // This is the middle of the curve made below, so a click at (5, 0, 0) hits it.
    hand.Centre({5, 0, 0});
  }
  static VEXCommand* Running() { return VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand(); }
  int Count() { return VEXIDescendants_var(hand.Document()->GetPart())->GetNumberOfChildren(); }

  VEXDriver hand;
  VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 0, 0}});
  VEXKyDashboardSettings* settings = VEXKyDashboardSettings::GetKyDashboardSettings();
};

/// Draws a line at OK.
struct LineCommand : SweepCommand {
  using SweepCommand::SweepCommand;
  // The factories of the command decide which part gets the line, so the tests can tell from the
  // count of children where a command works.
  void OkModification() override {
    VEXLine* line = _geoFactory->CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(10, 0, 0));
    // The line is cut to the parameters 0 to 10 before the edge is made from it.
    line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(10)));
    VEXEdge* edge = nullptr;
    _datumFactory->CreateDatum("Line", CreateEdgeFromCurve(_geoFactory, line, edge), 1, 0);
  }
};

/// A second part is open and in front.
struct TwoParts : BaseStateCommand {
  // The document and its editor are members with initializers, so both exist by the time this body
  // opens the window.
  TwoParts() { OpenOther(); }
  void OpenOther() {
    const VEXEventScope act;
    new VEXFrmWindow(other, "Other", 800, 600);
  }
  void Draw(int lines) {
    // Each round is a whole command from start to OK, so the part in front should gain as many
    // children as the number passed in.
    for (; lines; --lines) {
      hand.Start(new LineCommand);
      hand.OK("SweepPanel");
    }
  }
  int CountOther() { return VEXIDescendants_var(document->GetPart())->GetNumberOfChildren(); }

  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Other"));
  VEXFrmEditor_var other = VEXFrmEditor_var::Take(new VEXFrmEditor(document, document->GetPart()));
};

} // namespace

TEST_F(BaseStateCommand, EachEndEndsItOnce) {
  // Pairs a way to end the command with the words it must leave. Ending it through the selector or
  // by a request for destruction tells neither "ok" nor "cancel", but "gone" comes once in each
  // case.
  struct {
    const char* story;
    std::function<void(SweepCommand*)> end;
  } const ways[] = {
      {"pick ok gone ", [&](SweepCommand*) { hand.OK("SweepPanel"); }},
      {"pick cancel gone ", [&](SweepCommand*) { hand.Cancel("SweepPanel"); }},
      {"pick cancel gone ", [&](SweepCommand*) { hand.Close("SweepPanel"); }},
      {"pick cancel gone ", [&](SweepCommand*) { hand.Escape(); }},
      {"pick gone ",
       [](SweepCommand* command) { VEXCommandSelector::GetCommandSelectorInstance()->EndCommand(command); }},
      {"pick gone ", [](SweepCommand* command) { command->RequestDelayedDestruction(); }},
  };
  settings->SetDashboardStyle(0xC0C, 1);
  for (const auto& way : ways) {
    auto* command = new SweepCommand;
    hand.Start(command);
    EXPECT_EQ(Running(), command);
    hand.Click(VEXMathPoint(5, 0, 0));
    // The command changes this while it runs; after its end the value must be 1 again, whichever
    // way it ended.
    settings->SetOrderShowMode(0, 1);
    way.end(command);
    EXPECT_EQ(SweepCommand::Tell(), way.story);
    EXPECT_FALSE(Running());
    // The test for an empty list comes first because back() must not be called on an empty vector.
    EXPECT_TRUE(VEXDlgWindow::GetWindows().empty() || VEXDlgWindow::GetWindows().back()->GetName() != "SweepPanel");
    EXPECT_EQ(settings->GetDashboardStyle(), 0xC0Cu);
    EXPECT_EQ(settings->GetOrderShowMode(), 1);
  }
}

TEST_F(BaseStateCommand, ItOutlivesWhatItsPanelWasOpenedOver) {
  const auto start = [&](VEXDialog* below) {
    auto* command = new SweepCommand;
    // The panel gets its parent before the start, so that the parent can go away first while the
    // command is still running.
    command->GiveMyPanel()->SetParent(below);
    hand.Start(command);
  };
  hand.OpenView();
  start(VEXFrmLayout::GetCurrentLayout()->GetCurrentWindow());
  // The window below the panel closes, and the panel must still be there to take the OK.
  hand.CloseView();
  hand.OK("SweepPanel");
  EXPECT_EQ(SweepCommand::Tell(), "ok gone ");
  auto* other = new VEXDlgDialog(nullptr, "Other", 0);
  start(other);
  other->RequestDelayedDestruction();
  hand.Escape();
  EXPECT_EQ(SweepCommand::Tell(), "cancel gone ");
}

TEST_F(BaseStateCommand, ItsOptionsReturnAndThoseOfEverybodyElseStay) {
  const auto change = [&] {
    settings->SetAttenuateSpeed(3, 1);
    settings->SetManipStepValue(2.5f, 1);
    settings->SetFeedbackType(2, 1);
  };
  const auto read = [&] {
    return std::tuple(settings->GetAttenuateSpeed(), settings->GetManipStepValue(), settings->GetFeedbackType());
  };
  // The values before any command runs, which must be back after each end.
  const auto everybodys = read();
  hand.Start(new SweepCommand);
  change();
  const auto own = read();
  // OK stores the changed values for the next command of the same name and gives the others back.
  hand.OK("SweepPanel");
  EXPECT_EQ(read(), everybodys);
  // The third argument names another owner of options, so what the first command stored at OK is
  // not seen here.
  hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel, 0, "Blend"));
  EXPECT_EQ(read(), everybodys);
  change();
  // Cancel stores nothing: the next "Blend" begins with the common values again.
  hand.Cancel("SweepPanel");
  hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel, 0, "Blend"));
  EXPECT_EQ(read(), everybodys) << "nothing was stored";
  hand.Escape();
  hand.Start(new SweepCommand);
  EXPECT_EQ(read(), own);
  // The command started just before is still running, so this one runs inside it. When it ends,
  // the options of the outer one must be in force again, not the common ones.
  hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel, 0, "Blend"));
  hand.Escape();
  EXPECT_EQ(read(), own) << "it has come back";
}

TEST_F(BaseStateCommand, TheStepIsStoredByTheScaleOfThePart) {
  for (const double scale : {0.5, 1.0}) {
    hand.Factory()->SetScaleFactor(scale);
    hand.Start(new SweepCommand);
    // The step equals the scale, so each stored number tells which run wrote it. Both 0.5 and 1.0
    // are exact as float, which allows the plain comparison of doubles below.
    settings->SetManipStepValue(static_cast<float>(scale), 1);
    hand.OK("SweepPanel");
  }
  double small = 0, usual = 0;
  VEXSettingRepository* const stored = VEXSettingRepository::GetRepository("Sweep");
  stored->ReadSetting("ManipStepValue", &small);
  stored->ReadSetting("ManipStepValueSmallScale", &usual);
  EXPECT_EQ(small, 0.5);
  EXPECT_EQ(usual, 1.0);
}

TEST_F(BaseStateCommand, CancelTakesBackWhatItMadeWhereItAsksForThat) {
  for (const unsigned flag : {0u, unsigned(SweepCommand::UndoesAtCancel)}) {
    // Taken anew in each round, because the first one leaves its curve behind.
    const int before = Count();
    hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel | flag));
    hand.AddCurve({{0, 5, 0}, {10, 5, 0}});
    hand.Cancel("SweepPanel");
    // With no flag, !flag is 1 and the curve stays; with UndoesAtCancel it is 0 and the curve is
    // gone.
    EXPECT_EQ(Count(), before + !flag);
  }
}

TEST_F(BaseStateCommand, CancelTakesBackWhatItMadeWhileAnotherPartWasInFrontThatIsClosedNow) {
  const int before = Count();
  hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel | SweepCommand::UndoesAtCancel));
  const auto other = VEXDocument_var::Take(VEXDocument::CreatePart("Other"));
  const auto inFront = VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->GetPart()));
  // The curve goes into the first part although the second one is in front, and Cancel must find
  // it there after the second has been closed.
  hand.AddCurve({{0, 5, 0}, {10, 5, 0}});
  inFront->Close();
  hand.Cancel("SweepPanel");
  EXPECT_EQ(Count(), before);
}

TEST_F(BaseStateCommand, WhatWasAcceptedInAnotherCommandMeanwhileCanBeDoneAgainAfterACancel) {
  // Taken once for both rounds, since each Cancel is expected to lead back to this number. Only
  // the redo of the second round goes beyond it.
  const int before = Count();
  for (const bool isOtherUsed : {false, true}) {
    hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel | SweepCommand::UndoesAtCancel));
    hand.AddCurve({{0, 5, 0}, {10, 5, 0}});
    if (isOtherUsed) {
      // Runs inside the first command and is accepted. The Cancel of the outer one then takes back
      // both curves, but accepted work has to remain open to a redo.
      hand.Start(new SweepCommand);
      hand.AddCurve({{0, 9, 0}, {10, 9, 0}});
      hand.OK("SweepPanel");
    }
    hand.Cancel("SweepPanel");
    EXPECT_EQ(Count(), before);
    if (isOtherUsed)
      hand.Redo(2);
    else
      EXPECT_THROW(hand.Redo(), std::runtime_error);
    // Without the other command nothing can be redone and the count stays; with it, two steps
    // bring back two curves.
    EXPECT_EQ(Count(), before + 2 * isOtherUsed);
  }
}

TEST_F(BaseStateCommand, OneThatRunsBesideOthersIsNeverCancelledByItsPanel) {
  // With this second argument, Cancel in the panel counts as "ok", while Escape still counts as
  // "cancel".
  hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel, 0x800000000));
  hand.Cancel("SweepPanel");
  EXPECT_EQ(SweepCommand::Tell(), "ok gone ");
  hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel, 0x800000000));
  hand.Escape();
  EXPECT_EQ(SweepCommand::Tell(), "cancel gone ");
}

/// Kept after its end, it begins afresh; cancelled, it is gone.
TEST_F(BaseStateCommand, OneThatStaysCanBeStartedAgain) {
  auto* command = new SweepCommand(SweepCommand::WithOKAndCancel, 0x20);
  command->SetStartMode(1);
  for (int run = 0; run < 2; ++run) {
    hand.Start(command);
    hand.Click(VEXMathPoint(5, 0, 0));
    settings->SetOrderShowMode(0, 1);
    hand.OK("SweepPanel");
    // There is no "gone " here: the object survives OK, so the same pointer may be started again.
    EXPECT_EQ(SweepCommand::Tell(), "pick ok ");
    EXPECT_EQ(settings->GetOrderShowMode(), 1);
  }
  hand.Start(command);
  // The 0 set during the former run comes back with the command, though the value was 1 in
  // between.
  EXPECT_EQ(settings->GetOrderShowMode(), 0);
  hand.Cancel("SweepPanel");
  // Cancel destroys even a command that stays after OK, so the pointer must not be used from here
  // on.
  EXPECT_EQ(SweepCommand::Tell(), "cancel gone ");
}

TEST_F(BaseStateCommand, AHiddenFeatureIsSeenWhileItIsEdited) {
  HideSpec(curve);
  const VEXISpecObject_var other = hand.AddCurve({{0, 5, 0}, {10, 5, 0}});
  const VEXIPrtManagement_var part = hand.Document()->GetPart();
  part->SetCurrentFeature(other);
  const auto isHidden = [&] {
    VEXVisPropertiesValues values;
    // Begins as shown, so the lambda says hidden only if the properties really say so.
    VEXShowAttribut show = VEXShown;
    VEXIVisProperties_var(curve)->GetPropertiesAtt(values, VEXIVisProperties::Show);
    values.GetShowAttr(show);
    return show == VEXHidden;
  };
  auto* command = new SweepCommand;
  // Mode and feature must be set before the start, where the command shows the feature and makes
  // it the current one.
  command->_editMode = 1;
  command->_editedFeature = curve;
  settings->SetDashboardStyle(0xC0C, 1);
  hand.Start(command);
  EXPECT_FALSE(isHidden());
  EXPECT_EQ(part->GetCurrentFeature(), curve);
  // The bits 0x00C are off while the feature is edited and return with the old style at the end.
  EXPECT_EQ(settings->GetDashboardStyle(), 0xC00u);
  hand.OK("SweepPanel");
  EXPECT_TRUE(isHidden());
  // The feature that was current before the edit is current again, and the edited one is hidden as
  // before.
  EXPECT_EQ(part->GetCurrentFeature(), other);
  EXPECT_EQ(settings->GetDashboardStyle(), 0xC0Cu);
}

/// What is selected before another command comes, meanwhile, and afterwards; a to c are features.
TEST_F(BaseStateCommand, TheFormerSelectionReturnsUnlessAnotherOneWasMade) {
  VEXISpecObject_var features[] = {curve, hand.AddCurve({{0, 5, 0}, {10, 5, 0}}),
                                   hand.AddCurve({{0, 9, 0}, {10, 9, 0}})};
  VEXCSO* const selected = hand.Editor()->GetCSO();
  // Replaces the selection by the features named: 'a' is the first of the array, 'c' the third.
  const auto select = [&](const char* letters) {
    selected->Empty();
    for (; *letters; ++letters)
      AddElementToCSO(features[*letters - 'a']);
  };
  const auto read = [&] {
    std::string letters;
    // The way back from feature to letter. A feature that is not in the array gives the index 3
    // and so a 'd', which matches no expected string.
    for (const VEXPathElement_var& path : selected->GetElements())
      letters += static_cast<char>('a' + (std::ranges::find(features, GetFeature(path)) - features));
    return letters;
  };
  hand.Start(new SweepCommand);
  // Read the second case as: a is selected, b is selected during the other command, and b stays.
  // In the first one the former pair returns, and a selection that was emptied meanwhile stays
  // empty.
  const char* const cases[][3] = {
      {"ab", "ca", "ab"}, {"a", "b", "b"}, {"ab", "", ""}, {"", "c", "c"}, {"a", "ab", "ab"}};
  for (const auto& [before, meanwhile, after] : cases) {
    select(before);
    hand.Start(new VEXCommand);
    // While the other command runs the panel can't be reached, so pressing its OK throws.
    EXPECT_THROW(hand.OK("SweepPanel"), std::runtime_error) << "the panel makes room";
    select(meanwhile);
    hand.Escape();
    EXPECT_EQ(read(), after) << before << ' ' << meanwhile;
  }
  hand.OK("SweepPanel");
}

TEST_F(TwoParts, WhatEndsInOneLeavesTheOtherInFront) {
  const std::function<void()> ends[] = {[&] { hand.OK("SweepPanel"); }, [&] { hand.Cancel("SweepPanel"); },
                                        [&] { other->Close(); }};
  for (const int commands : {1, 2}) // the second one runs inside the first
    for (const auto& end : ends) {
      // The last of the ends closes this editor, so each round needs a new one for the same
      // document.
      other = VEXFrmEditor_var::Take(new VEXFrmEditor(document, document->GetPart()));
      OpenOther();
      for (int i = 0; i < commands; ++i)
        hand.Start(new SweepCommand);
      // Brings the first part to the front while the commands run, so that their end must not put
      // the second one back there.
      hand.OpenView();
      end();
      // Counted after the end, so only the two lines drawn next make a difference.
      const int before = Count();
      Draw(2);
      EXPECT_EQ(Count(), before + 2);
      EXPECT_EQ(CountOther(), 0);
    }
}

TEST_F(TwoParts, WhatACommandBringsToTheFrontStaysThere) {
  struct Opening : SweepCommand {
    explicit Opening(TwoParts& parts) : parts(parts) {}
    // The second part comes to the front during OK itself. The end of the command must not undo
    // that, which the line drawn next shows by landing there.
    void OkModification() override { parts.OpenOther(); }
    TwoParts& parts;
  };
  hand.Start(new Opening(*this));
  hand.OpenView();
  hand.OK("SweepPanel");
  Draw(1);
  EXPECT_EQ(CountOther(), 1);
}

TEST_F(TwoParts, ANewOneStaysWhenWhatWasDoneMeanwhileIsTakenBack) {
  hand.OpenView();
  const int before = Count();
  for (const bool isCancel : {false, true}) {
    hand.Start(new SweepCommand(SweepCommand::WithOKAndCancel | SweepCommand::UndoesAtCancel));
    {
      const VEXEventScope event;
      hand.AddCurve({{0, 5, 0}, {10, 5, 0}});
      // Made in the same event as the curve, so the step that is taken back covers both, yet only
      // the curve may vanish. CountOther reads this member and thus counts in the new part.
      document = VEXDocument_var::Take(VEXDocument::CreatePart("New"));
    }
    // The first round takes the step back by Undo and then cancels; the second leaves it all to
    // Cancel.
    if (!isCancel)
      hand.Undo();
    hand.Cancel("SweepPanel");
    EXPECT_EQ(Count(), before);
    ASSERT_TRUE(document->GetPart());
    const auto opened = VEXFrmEditor_var::Take(new VEXFrmEditor(document, document->GetPart()));
    Draw(1);
    EXPECT_EQ(CountOther(), 1);
  }
}

TEST_F(TwoParts, AKeptCommandDrawsIntoTheOneInWhichItStartsAgain) {
  auto* command = new LineCommand(SweepCommand::WithOKAndCancel, 0x20);
  command->SetStartMode(3);
  const int before = Count();
  // In the first run the second part is in front and gets the line; in the next the first part is,
  // so its count grows by 1 and the other stays at 1. A command that kept its factories from the
  // first run would fail here.
  for (const int here : {0, 1}) {
    if (here)
      hand.OpenView();
    hand.Start(command);
    hand.OK("SweepPanel");
    EXPECT_EQ(Count(), before + here);
    EXPECT_EQ(CountOther(), 1);
  }
}
