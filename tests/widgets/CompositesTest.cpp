/*
 * Builds composite widgets on a test panel, works them through a driver as a person would, and
 * compares their values with the notifications that the witness heard. Reading witness.Heard()
 * also empties it, so a check covers what has happened since the last reading. Widgets are found
 * by name or dotted path, which is why some are hidden before others are worked. Options and their
 * values count from 1.
 */
#include "Panel.h"
#include "VEXDlgCheckButton.h"
#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"
#include "VEXKyDistanceEditorDlg.h"
#include "VEXKyDlgFastSpinner.h"
#include "VEXKyOptionsFrame.h"

namespace {

VEXListValVEXString Names(std::initializer_list<const char*> names) {
  VEXListValVEXString list;
  for (const char* name : names)
    list.Append(name);
  return list;
}

} // namespace

TEST_F(Panel, ButtonsDoubleAndHalveAValueBetweenItsBounds) {
  auto* spinner = new VEXKyDlgFastSpinner(panel, "Density", "Density", "I_Density", 0, 0x20000);
  auto* other = new VEXKyDlgFastSpinner(panel, "Other", "", "", 0x40000000, 0);
  EXPECT_NE(Text(spinner->GetName()), Text(other->GetName()));
  // The larger bound comes first here, the smaller one first for Single below. Results are held
  // between them: 600 doubled gives 1000, 0.0015 halved gives 0.001, and a push that changes
  // nothing is not told.
  spinner->SetMinMaxStep(1000, 0.001, 1);
  const struct {
    const char* button;
    double from, to;
  } cases[] = {{"ButtonMultiply", 300, 600}, {"ButtonMultiply", 600, 1000},   {"ButtonMultiply", 1000, 1000},
               {"ButtonDivide", 1, 0.5},     {"ButtonDivide", 0.0015, 0.001}, {"ButtonDivide", 0.001, 0.001}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.from);
    // This has to be silent, or the counts of 0 and 1 below would be off by one.
    spinner->SetValue(c.from, 0);
    driver.Push(c.button);
    EXPECT_EQ(spinner->GetValue(), c.to);
    EXPECT_EQ(witness.Heard().size(), c.from == c.to ? 0u : 1u);
  }
  auto* inSinglePrecision = new VEXKyDlgFastSpinner(panel, "Single", "", "", 0, 0);
  inSinglePrecision->SetMinMaxStep(0.1, 0.7, 1); // neither is a whole number of its last digits
  for (const char* button : {"ButtonDivide", "ButtonMultiply"}) {
    const std::string path = std::string(inSinglePrecision->GetName().ConvertToChar()) + "." + button;
    // Four halvings are enough even from 0.7: 0.35, 0.175, then 0.1 instead of 0.0875. The fifth
    // push finds the value at its bound and must tell nothing.
    for (int i = 0; i < 4; ++i)
      driver.Push(path.c_str());
    witness.Heard();
    driver.Push(path.c_str());
    EXPECT_TRUE(witness.Heard().empty()) << button;
  }
  inSinglePrecision->SetVisibility(VEXDlgHide);
  // The last case left 0.001, which three steps double to 0.002, 0.004 and 0.008.
  driver.Hold("ButtonMultiply", 3);
  EXPECT_EQ(spinner->GetValue(), 0.008);
  // 0.008 lies below the new range and is raised to its lower end, 1. Equal ends, as in the next
  // call, leave the value alone.
  spinner->SetRange(5, 1, 4);
  EXPECT_EQ(spinner->GetValue(), 1);
  spinner->SetRange(2, 2, 4);
  EXPECT_EQ(spinner->GetValue(), 1);
}

TEST_F(Panel, ADistanceIsTypedInItsOwnPanel) {
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
  auto* editor = new VEXKyDistanceEditorDlg(panel, "EditorDlg");
  // The first reading of the witness below expects one event, so SetValue and SetVisibility have
  // to be silent.
  editor->SetFather(&witness);
  editor->SetValue(12.5);
  editor->SetVisibility(VEXDlgShow);
  EXPECT_EQ(Text(editor->GetTitle()), "Distance");
  // Typed numbers are in centimetres and GetValue answers in millimetres: 200 becomes 2000.
  for (const auto& [typed, millimetres] : {std::pair("200", 2000.), {"-150", -1500.}}) {
    driver.Type("DistanceSpn", typed);
    EXPECT_EQ(editor->GetValue(), millimetres);
    EXPECT_EQ(witness.Heard(), Events{"EditorDlg VEXKyNotification"});
  }
}

TEST_F(Panel, OptionsTellWhichOfThemChanged) {
  auto* radios =
      new VEXKyOptionsFrame(panel, "Radios", Names({"R1", "R2", "R3"}), OptionsRadioButtons, VEXDialog::Vertical, 0);
  EXPECT_EQ(radios->GetLastModifiedItem(), 1);
  // R1 is chosen from the start, so this push tells nothing and just the one on R3 is heard.
  driver.Push("R1");
  driver.Push("R3");
  EXPECT_EQ(radios->GetLastModifiedItem(), 3);
  EXPECT_EQ(witness.Heard(), Events{"Radios VEXKyLMPushedNotification"});
  auto* checks =
      new VEXKyOptionsFrame(panel, "Checks", Names({"C1", "C2"}), OptionsCheckButtons, VEXDialog::Vertical, 0);
  driver.Push("C2");
  EXPECT_EQ(checks->GetLastModifiedItem(), 2);
  EXPECT_EQ(checks->GetCheckButtonState(2), VEXDlgCheck);
  // Options count from 1; number 0 reads as unchecked instead of failing.
  EXPECT_EQ(checks->GetCheckButtonState(0), VEXDlgUncheck);
  EXPECT_EQ(checks->GetEditorValue(1), 0);
  new VEXKyOptionsFrame(panel, "Pushes", Names({"P1"}), OptionsPushButtons, VEXDialog::Horizontal, 0);
  driver.Push("P1");
  auto* editors = new VEXKyOptionsFrame(panel, "Editors", Names({"E1"}), OptionsEditors, VEXDialog::Vertical, 0);
  driver.Type("E1Editor", "12.34567");
  EXPECT_EQ(editors->GetEditorValue(1), 12.34); // five characters
  EXPECT_EQ(witness.Heard(), (Events{"Checks VEXKyCheckedNotification", "Pushes VEXKyLMPushedNotification",
                                     "E1Editor VEXDlgEditorFocusInNotification", "Editors VEXKyEditedNotification"}));
  const VEXKyOptionsFrame none(panel, "None", Names({"N1"}), static_cast<VEXKyOptionsFrameStyle>(3),
                               VEXDialog::Vertical, 0);
  EXPECT_TRUE(none.GetChildren().empty());
}

TEST_F(Panel, OptionsShareTheirRangeAndStep) {
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
  auto* lengths = new VEXKyOptionsFrame(panel, "Lengths", Names({"L1"}), OptionsLengthSpinners, VEXDialog::Vertical, 0);
  EXPECT_EQ(lengths->GetSpinnerRValue(1), 1);
  driver.Type("L1RSpinner", "3");
  EXPECT_EQ(lengths->GetSpinnerIValue(1), 30);
  lengths->SetSpinnerValue(1, 500, 0);
  EXPECT_EQ(lengths->GetSpinnerRValue(1), 500);
  // Length spinners get no step spinner, so looking for it throws.
  lengths->AddStepSpinner(1, 1);
  EXPECT_THROW(driver.Widget("StepSpinner"), std::runtime_error);

  for (const auto style : {OptionsRealSpinners, OptionsIntSpinners}) {
    SCOPED_TRACE(style);
    auto* numbers = new VEXKyOptionsFrame(panel, "Numbers", Names({"N1", "N2"}), style, VEXDialog::Vertical, 0);
    numbers->AddStepSpinner(0.5, 2);
    // A second call changes nothing: the step stays 2 and the arrow raises it by 0.5 to 2.5, not
    // by 7.
    numbers->AddStepSpinner(7, 7);
    const std::string first = style == OptionsRealSpinners ? "Numbers.N1RSpinner" : "Numbers.N1ISpinner";
    driver.Arrow("Numbers.StepSpinner", 1);
    EXPECT_EQ(numbers->GetStepValue(), 2.5);
    // Both styles go from 1 to 3.5 with this step. Four more steps give 13.5 for real numbers,
    // while integers stop at 10.
    driver.Arrow(first.c_str(), 1);
    EXPECT_EQ(numbers->GetSpinnerRValue(1), 3.5);
    driver.Arrow(first.c_str(), 4);
    EXPECT_EQ(numbers->GetSpinnerRValue(1), style == OptionsRealSpinners ? 13.5 : 10); // up to the end of the range
    EXPECT_EQ(numbers->GetSpinnerRValue(2), 1);
    numbers->SetStepValue(1);
    driver.Arrow(first.c_str(), -1);
    EXPECT_EQ(numbers->GetSpinnerRValue(1), style == OptionsRealSpinners ? 12.5 : 9);
    // The next round builds another frame called Numbers, and the paths have to lead to that one.
    numbers->SetVisibility(VEXDlgHide);
  }
}
