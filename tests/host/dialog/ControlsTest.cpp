/*
 * Works the dialog controls through their User... calls, which stand in for a hand at the mouse or
 * keyboard, and compares the resulting text, state and events. Each test builds a Panel, whose ear
 * is the father of the dialog and so hears what the widgets in it send. Reading the events with
 * Heard also empties the record, so each comparison covers what came since the last one and the
 * order of the statements matters. A comparison therefore also proves that the setters before it
 * sent nothing beyond the events listed.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "Ear.h"
#include "VEXDlgCheckButton.h"
#include "VEXDlgCombo.h"
#include "VEXDlgDialog.h"
#include "VEXDlgEditor.h"
#include "VEXDlgFrame.h"
#include "VEXDlgProgress.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgRadioButton.h"
#include "VEXDlgSelectorList.h"
#include "VEXDlgSlider.h"
#include "VEXDlgSpinner.h"
#include "VEXEventScope.h"

namespace {

/// A dialog whose events, and those of all in it, reach the ear.
struct Panel {
  Panel() : dialog(new VEXDlgDialog(nullptr, "dialog", VEXDlgDiaOK)) {
    dialog->SetFather(&ear);
    dialog->SetVisibility(VEXDlgShow);
  }
  // The body runs before the members are destroyed, so the ear still exists while the dialog is
  // released.
  ~Panel() { dialog->Release(); }
  template <class W> W* Make(const char* name) { return new W(dialog, name); }

  Ear ear;
  VEXDlgDialog* dialog;
};

// Gives a std::string because EXPECT_EQ on two char pointers would compare addresses, not
// characters.
std::string TextOf(const VEXUnicodeString& text) { return text.ConvertToChar(); }

} // namespace

TEST(Controls, ANumberSpinnerKeepsItsRangeAndFormat) {
  Panel panel;
  auto* spinner = panel.Make<VEXDlgSpinner>("spinner");
  // The width of 2 would pad a single digit with a space, yet the text expected is "2", not " 2".
  spinner->SetFormat("%2.0f");
  spinner->SetRange(2, 16, 14, 1);
  EXPECT_EQ(TextOf(spinner->GetText()), "2");
  EXPECT_TRUE(spinner->UserArrow(1));
  EXPECT_EQ(TextOf(spinner->GetText()), "3");
  EXPECT_EQ(panel.ear.Heard(), (Events{"spinner SpinnerArrowUp", "spinner SpinnerModify"}));
  // The rows build on each other. 40 and -3 are pulled to the ends of the range, 7.6mm is read as
  // 7.6 and rounded by the format to 8, and "nothing" holds no number, so the 8 of the row before
  // stays. The value follows the rounded text.
  const struct {
    const char *typed, *shown;
    double value;
  } cases[] = {{"40", "16", 16}, {"-3", "2", 2}, {"7.6mm", "8", 8}, {"nothing", "8", 8}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.typed);
    EXPECT_TRUE(spinner->UserType(c.typed));
    EXPECT_EQ(TextOf(spinner->GetText()), c.shown);
    EXPECT_EQ(spinner->GetValue(), c.value);
    EXPECT_EQ(panel.ear.Heard(), Events{"spinner SpinnerModify"});
  }
  // None of these takes exactly one double: "%*f" also wants an int and "none" has no conversion.
  // The earlier format must survive them all, which the "5" for 5.2 below confirms.
  for (const char* foul : {"%s", "%d", "%f%f", "%*f", "none", ""})
    spinner->SetFormat(foul);
  spinner->SetValue(5.2, 0);
  EXPECT_EQ(TextOf(spinner->GetText()), "5");
  EXPECT_EQ(spinner->GetValue(), 5.2);
  spinner->SetPrecision(3, 1);
  // A value that is not a number is refused and the 5.2 set before stays. Three decimals would
  // give 5.200, but the zeros at the end are dropped.
  spinner->SetValue(std::nan(""), 0);
  EXPECT_EQ(TextOf(spinner->GetText()), "5.2");
  spinner->SetMinMaxStep(0, 1, 0.5, 1);
  EXPECT_EQ(TextOf(spinner->GetText()), "1");
  // Lowering the maximum to 1 moved the value from 5.2, and even that is not told to the father.
  EXPECT_TRUE(panel.ear.heard.empty());
  spinner->SetMinMaxStep(-1, 1, 0.1, 1);
  spinner->SetPrecision(-1, 1);
  spinner->SetValue(0.3, 0);
  // In binary, 0.3 less three steps of 0.1 leaves a tiny negative remainder, which would show as
  // "-0". The range starts at -1, so the lower limit can't hide it.
  spinner->UserArrow(-3);
  EXPECT_EQ(TextOf(spinner->GetText()), "0");
}

TEST(Controls, ASpinnerWithAUnitShowsTextAndLeavesTheArithmeticToOthers) {
  Panel panel;
  auto* spinner = panel.Make<VEXDlgSpinner>("spinner");
  spinner->SetUnit(46);
  spinner->UserType("3in or so");
  spinner->SetFormat("%2.0f");
  spinner->SetPrecision(1, 1);
  spinner->SetMinMaxStep(0, 1, 1, 1);
  EXPECT_EQ(TextOf(spinner->GetText()), "3in or so");
  // Throws away what typing and setting up have sent, so that the last check sees the arrows
  // alone.
  panel.ear.Heard();
  spinner->UserArrow(-2);
  EXPECT_EQ(TextOf(spinner->GetText()), "3in or so");
  // One event for each of the two steps and no SpinnerModify, because the spinner leaves the text
  // as it is.
  EXPECT_EQ(panel.ear.Heard(), (Events{"spinner SpinnerArrowDown", "spinner SpinnerArrowDown"}));
}

TEST(Controls, AWidgetCanTranslateItsOwnEvent) {
  struct Translator : VEXDlgSpinner {
    Translator(VEXDialog* parent, const VEXString& name) : VEXDlgSpinner(parent, name) {
      // The widget is both sender and listener here, so the callback can't outlive the object it
      // calls.
      AddAnalyseNotificationCB(this, GetSpinnerModifyNotification(), &Translator::Translate);
    }
    void Translate(VEXCommand*, VEXNotification* notification, void*) {
      ++calls;
      // Sends the same notification on from inside its own callback. This must neither call
      // Translate again nor reach the father twice, hence one call and one event below.
      SendNotification(GetFather(), notification);
    }
    int calls = 0;
  };
  Panel panel;
  auto* spinner = panel.Make<Translator>("spinner");
  spinner->UserType("3");
  EXPECT_EQ(spinner->calls, 1);
  EXPECT_EQ(panel.ear.Heard(), Events{"spinner SpinnerModify"});
}

TEST(Controls, RadioButtonsChangeFirstAndTellThen) {
  Panel panel;
  VEXDlgRadioButton* radios[] = {panel.Make<VEXDlgRadioButton>("A"), panel.Make<VEXDlgRadioButton>("B"),
                                 panel.Make<VEXDlgRadioButton>("C")};
  radios[0]->SetState(VEXDlgCheck, 0);
  // Runs inside each notification, so it proves that both buttons have already switched when the
  // first event, that of A, arrives.
  panel.ear.then = [&](VEXCommand*, VEXNotification*) {
    EXPECT_EQ(radios[0]->GetState(), VEXDlgUncheck);
    EXPECT_EQ(radios[2]->GetState(), VEXDlgCheck);
  };
  radios[2]->UserClick();
  EXPECT_EQ(panel.ear.Heard(), (Events{"A RadBModify", "C RadBModify"}));
  // A click on the button already checked still tells, but without an event from another button.
  // SetState to the state it already has stays silent, even with 1.
  radios[2]->UserClick();
  EXPECT_EQ(panel.ear.Heard(), Events{"C RadBModify"});
  radios[2]->SetState(VEXDlgCheck, 1);
  EXPECT_TRUE(panel.ear.heard.empty());
}

TEST(Controls, ButtonsTellWhatAHandDid) {
  Panel panel;
  auto* check = panel.Make<VEXDlgCheckButton>("check");
  // A double click counts as two clicks and then the double click itself, so the state goes to
  // checked and back.
  check->UserDoubleClick();
  EXPECT_EQ(panel.ear.Heard(), (Events{"check ChkBModify", "check ChkBModify", "check ChkBDoubleClick"}));
  EXPECT_EQ(check->GetState(), VEXDlgUncheck);
  check->SetState(VEXDlgCheck, 1);
  check->SetState(VEXDlgCheck, 1);
  check->SetState(7, 1);
  // Three calls give one event: the second changes nothing and 7 is not a state.
  EXPECT_EQ(panel.ear.Heard(), Events{"check ChkBModify"});
  auto* push = panel.Make<VEXDlgPushButton>("push");
  push->UserClick();
  push->UserHold(2);
  EXPECT_EQ(panel.ear.Heard(), (Events{"push PushBActivate", "push PushBRepetitive", "push PushBRepetitive"}));
}

TEST(Controls, WhatIsGreyedCannotBeWorked) {
  Panel panel;
  auto* frame = panel.Make<VEXDlgFrame>("frame");
  auto* button = new VEXDlgPushButton(frame, "button");
  frame->SetSensitivity(VEXDlgDisable);
  EXPECT_FALSE(button->UserClick());
  // The frame blocks the button without touching the button's own setting, so enabling the frame
  // is enough to free it.
  EXPECT_EQ(button->GetSensitivity(), VEXDlgEnable);
  frame->SetSensitivity(VEXDlgEnable);
  // Without an attachment the frame has no place in the dialog, so what is in it can't be clicked
  // until the grid gives it one.
  panel.dialog->ResetAttachment(frame);
  EXPECT_FALSE(button->UserClick());
  frame->SetGridConstraints(0, 0, 1, 1, 30);
  EXPECT_TRUE(button->UserClick());
  panel.dialog->SetButtonSensitivity(VEXDlgDiaOK, VEXDlgDisable);
  EXPECT_FALSE(panel.dialog->UserPress(VEXDlgDiaOK));
  EXPECT_FALSE(panel.dialog->UserPress(VEXDlgDiaCancel)); // there is none
  EXPECT_EQ(panel.ear.Heard(), Events{"button PushBActivate"});
}

TEST(Controls, TheFocusIsToldWhenItReallyMoves) {
  Panel panel;
  auto* editor = panel.Make<VEXDlgEditor>("editor");
  auto* button = panel.Make<VEXDlgPushButton>("button");
  // Gives the focus back to the editor on each event. The FocusIn event runs this too, but the
  // editor has the focus by then, so it doesn't repeat itself.
  panel.ear.then = [&](VEXCommand*, VEXNotification*) { VEXDialog::SetFocusOn(editor); };
  editor->UserType("20.5");
  editor->UserType("20.5");
  panel.dialog->UserPress(VEXDlgDiaOK);
  // The second typing brings no FocusIn, as the focus never left. Pressing OK takes it away and
  // the hook returns it, hence the last event.
  EXPECT_EQ(panel.ear.Heard(), (Events{"editor EditorFocusIn", "editor EditorModify", "editor EditorModify",
                                       "dialog DiaOK", "editor EditorFocusIn"}));
  panel.ear.then = nullptr;
  button->UserClick();
  editor->UserClick();
  EXPECT_EQ(panel.ear.Heard(), (Events{"button PushBActivate", "editor EditorFocusIn"}));
}

TEST(Controls, EditorsLimitWhatIsTyped) {
  Panel panel;
  auto* editor = panel.Make<VEXDlgEditor>("editor");
  editor->SetPrecision(2, 0);
  editor->SetMaxTextLength(6);
  // Only surplus decimals are rounded: 12.345678 becomes 12.35, while 1.50 keeps its zero. Text
  // without a number stays and counts as 0, unlike in the spinner, which keeps its last value.
  const struct {
    const char *typed, *shown;
    double value;
  } cases[] = {
      {"1.2345", "1.23", 1.23}, {"12.345678", "12.35", 12.35}, {"1.50", "1.50", 1.5}, {"4 mm", "4 mm", 4}, {"", "", 0},
      {"none", "none", 0}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.typed);
    editor->UserType(c.typed);
    EXPECT_EQ(TextOf(editor->GetText()), c.shown);
    EXPECT_EQ(editor->GetValue(), c.value);
  }
  // The limits are for typing only: this text has nine characters and four decimals and is shown
  // whole.
  editor->SetValue(1234.5678, 0);
  EXPECT_EQ(TextOf(editor->GetText()), "1234.5678");
}

TEST(Controls, SlidersStopAtTheirSteps) {
  Panel panel;
  auto* slider = panel.Make<VEXDlgSlider>("slider");
  slider->SetRange(0, 1, 100);
  // A hundred steps from 0 to 1 are 0.01 each, so 0.503 settles on 0.5. Each of the three moves is
  // told, and the change once at the end.
  slider->UserDrag(0.503F, 3);
  EXPECT_EQ(slider->GetCurrentValue(), 0.5F);
  EXPECT_EQ(panel.ear.Heard(),
            (Events{"slider SliderDrag", "slider SliderDrag", "slider SliderDrag", "slider SliderModify"}));
  EXPECT_EQ(slider->SetCurrentValue(7, 0), 1);
}

TEST(Controls, ListsKeepTheirSelectionWhileLinesMove) {
  Panel panel;
  auto* list = panel.Make<VEXDlgSelectorList>("list");
  for (const char* line : {"a", "b", "c"})
    list->SetLine(line, -1, 64);
  // Index 3 equals the number of lines and appends, as -1 does. Index 7 would leave a gap, so that
  // line is dropped.
  list->SetLine("d", 3, 128);
  list->SetLine("lost", 7, 128);
  EXPECT_EQ(list->GetLineCount(), 4);
  list->UserSelect(3);
  list->UserSelect(1, true);
  EXPECT_EQ(list->GetSelect(), (std::vector<int>{1, 3}));
  list->SetLine("first", 0, 64);
  list->RemoveLine(2);
  EXPECT_EQ(list->GetSelect(), std::vector<int>{3});
  EXPECT_EQ(TextOf(list->GetLine(3)), "d");
  EXPECT_FALSE(list->UserSelect(4));
  list->SetSelect(0);
  EXPECT_EQ(panel.ear.Heard(), (Events{"list ListSelect", "list ListSelect"}));
  auto* combo = panel.Make<VEXDlgCombo>("combo");
  combo->SetLine("one", -1);
  EXPECT_EQ(combo->GetSelect(), -1);
  combo->SetSelect(0, 1);
  combo->SetSelect(0, 1);
  // The combo has a single line, so index 1 names none and sends nothing.
  combo->SetSelect(1, 1);
  EXPECT_EQ(panel.ear.Heard(), (Events{"combo ComboSelect", "combo ComboSelect"}));
}

TEST(Controls, AProgressBarStopsAtItsEnd) {
  Panel panel;
  auto* progress = panel.Make<VEXDlgProgress>("progress");
  progress->SetRange(0, 25);
  progress->SetStep(10);
  // The step from 20 would reach 30 and is cut to 25, where further steps stay.
  for (const int position : {10, 20, 25, 25}) {
    progress->StepIt();
    EXPECT_EQ(progress->GetPosition(), position);
  }
}

TEST(Controls, ASliderWritesWhatWasSet) {
  Panel panel;
  auto* slider = panel.Make<VEXDlgSlider>("slider");
  constexpr int none = 0, millimetres = 45;
  slider->SetRange(-20000, 20000, 0);
  // The float 33.3F is 33.2999992... as a double, so the text must use no more digits than a float
  // holds. The > and < are the ends of the SVG tags around it and rule out extra digits. With
  // millimetres the value is multiplied by 1000: 0.0333 gives 33.3mm.
  const struct {
    float value;
    int unit;
    const char* written;
  } cases[] = {{33.3F, none, ">33.3<"},         {123.4F, none, ">123.4<"},          {-0.1F, none, ">-0.1<"},
               {12345.67F, none, ">12345.67<"}, {0.0333F, millimetres, ">33.3mm<"}, {0, none, ">0<"}};
  for (const auto& c : cases) {
    slider->SetUnit(c.unit);
    slider->SetCurrentValue(c.value, 0);
    std::ostringstream svg;
    slider->WriteSvg(svg);
    EXPECT_NE(svg.str().find(c.written), std::string::npos) << c.written << svg.str();
  }
}
