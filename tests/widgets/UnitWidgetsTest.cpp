/*
 * Checks that spinner, label and slider store a value in one fixed unit and show it in the current
 * one, lengths in millimetres and angles in degrees. The tests run on the plain panel fixture and
 * go through tables of typed or set values with the expected text and number. The current unit is
 * a global setting, so it is chosen before a widget is made, and the fixture resets it at the end.
 */
#include "Panel.h"
#include "VEXKyDlgSlider.h"
#include "VEXKyDlgSpinner.h"
#include "VEXKyDlgUnitValueLabel.h"

TEST_F(Panel, AValueIsTypedAndShownInTheCurrentUnit) {
  const struct {
    TypeOfUnit kind;
    const char *magnitude, *unit, *typed, *shown;
    double value;
  } cases[] = {
      {LengthUnit, "LENGTH", "cm", "3", "3cm", 30},
      {LengthUnit, "LENGTH", "cm", "3in", "3cm", 30}, // its unit is ignored
      {LengthUnit, "LENGTH", "m", "none", "0m", 0},
      {AngleUnit, "ANGLE", "rad", "1.5707963267948966", "1.5708rad", 90},
      {AngleUnit, "ANGLE", "rad", "50grad", "0.7854rad", 45},
      {InverseLengthUnit, "LENGTH", "cm", "1", "1cm-1", 0.1},
      {InverseLength2Unit, "LENGTH", "cm", "1", "1cm-2", 0.01},
      {NumberUnit, "LENGTH", "mm", "0.5", "0.5", 0.5},
      {NoUnit, "LENGTH", "cm", "2.5", "2.5", 2.5},
      {LengthUnit, "LENGTH", "mm", "5000", "1000mm", 1000}, // the range ends there
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.typed) + " " + c.unit);
    VEXPqxSettings::SetCurrentUnit(c.magnitude, c.unit);
    auto* spinner = new VEXKyDlgSpinner(panel, "Spinner", 0, c.kind);
    spinner->SetMinMaxStep(0, 1000, 1);
    driver.Type("Spinner", c.typed);
    EXPECT_EQ(Text(spinner->GetText()), c.shown);
    EXPECT_NEAR(spinner->GetValue(), c.value, 1e-12);
    // One event comes for each entry, even for a word that leaves the value at 0.
    EXPECT_EQ(witness.Heard(), Events{"Spinner VEXDlgSpinnerModifyNotification"});
    spinner->SetValue(c.value, 1);
    EXPECT_EQ(Text(spinner->GetText()), c.shown);
    EXPECT_TRUE(witness.Heard().empty());
    VEXPqxSettings::Reset();
    // The widgets of all rounds share one name, so the old one is hidden before the driver looks
    // for the next.
    spinner->SetVisibility(VEXDlgHide);
  }
}

TEST_F(Panel, WhatIsNoNumberLeavesTheValueAndACommaIsADecimalMark) {
  const struct {
    const char* typed;
    // A single comma is read as a decimal point, while two commas, a comma with a point or a space
    // make the text invalid. The spinner starts at 20, so 20 in this table means that the entry
    // was refused.
    double value;
  } cases[] = {{"abc", 20},    {"--3", 20},   {"", 20},        {"12,5", 12.5},
               {"0,25", 0.25}, {"1,2,3", 20}, {"1,200.5", 20}, {"1 234", 20}};
  for (const TypeOfUnit kind : {LengthUnit, AngleUnit, InverseLengthUnit, NumberUnit, NoUnit})
    for (const auto& c : cases) {
      auto* spinner = new VEXKyDlgSpinner(panel, "Spinner", 0, kind);
      spinner->SetMinMaxStep(0, 1000, 1);
      spinner->SetValue(20);
      const VEXUnicodeString before = spinner->GetText();
      driver.Type("Spinner", c.typed);
      EXPECT_NEAR(spinner->GetValue(), c.value, 1e-12) << c.typed << " of kind " << kind;
      // The text must stay as it was exactly when the entry was refused.
      EXPECT_EQ(spinner->GetText() == before, c.value == 20) << c.typed << " of kind " << kind;
      spinner->SetVisibility(VEXDlgHide);
    }
}

TEST_F(Panel, AValueSetByProgramKeepsItsDigits) {
  VEXPqxSettings::SetCurrentUnit("LENGTH", "m");
  auto* spinner = new VEXKyDlgSpinner(panel, "Spinner", 0, LengthUnit);
  spinner->SetMinMaxStep(0, 100, 1);
  spinner->SetValue(12.3456, 0);
  EXPECT_EQ(Text(spinner->GetText()), "0.012346m");
  EXPECT_EQ(spinner->GetValue(), 12.3456);
  // The shown text is rounded: read as a number it would give 12.346. Entering it unchanged must
  // keep the stored 12.3456.
  driver.Type("Spinner", "0.012346m"); // Enter on what is shown
  EXPECT_EQ(spinner->GetValue(), 12.3456);
  // A narrower range moves the value to its end at once.
  spinner->SetMinMaxStep(0, 10, 1);
  EXPECT_EQ(spinner->GetValue(), 10);
  // Without an available length unit the entry has no effect; 0.001m would otherwise be 1.
  VEXPqxSettings::SetAvailable("LENGTH", 0);
  driver.Type("Spinner", "0.001");
  EXPECT_EQ(spinner->GetValue(), 10);
}

TEST_F(Panel, ACopiedSpinnerGoesOnByItself) {
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
  auto* spinner = new VEXKyDlgSpinner(panel, "Spinner", 0, LengthUnit);
  spinner->SetMinMaxStep(0, 100, 5);
  spinner->SetValue(20, 0);
  // The copy brings value, range, step and unit along. One arrow step makes 20 into 25, shown as
  // 2.5cm, and a typed 30cm is 300 and ends at the maximum of 100, while the original keeps 20.
  auto* copy = new VEXKyDlgSpinner(*spinner);
  copy->SetName("Copy");
  copy->SetParent(panel);
  driver.Arrow("Copy", 1);
  EXPECT_EQ(Text(copy->GetText()), "2.5cm");
  driver.Type("Copy", "30");
  EXPECT_EQ(copy->GetValue(), 100);
  EXPECT_EQ(spinner->GetValue(), 20);
}

TEST_F(Panel, ArrowsStepTheStoredValue) {
  auto* spinner = new VEXKyDlgSpinner(panel, "Spinner", 0, NoUnit);
  driver.Arrow("Spinner", 2);
  EXPECT_EQ(spinner->GetValue(), 1); // the range of a new one ends there
  EXPECT_EQ(witness.Heard().size(), 2u);
  // The third argument is a number of steps: 10 in 4 steps gives 2.5, so one arrow goes from 1 to
  // 3.5.
  spinner->SetRange(0, 10, 4);
  driver.Arrow("Spinner", 1);
  EXPECT_EQ(spinner->GetCurrentValue(), 3.5F);
  // No steps means that the former step of 2.5 stays, which makes 2 steps in a range of 5. The
  // type of the last argument of GetRange chooses between step and number of steps.
  spinner->SetRange(0, 5, 0);
  float minimum, maximum, step;
  int steps;
  spinner->GetRange(minimum, maximum, step);
  spinner->GetRange(minimum, maximum, steps);
  EXPECT_EQ(step, 2.5F);
  EXPECT_EQ(steps, 2);
  EXPECT_EQ(maximum, 5);
  spinner->SetMinMaxStep(-1, 1, 0.1);
  // In binary, 0.3 less three times 0.1 leaves a tiny remainder instead of zero, and the text must
  // not show it.
  spinner->SetValue(0.3);
  driver.Arrow("Spinner", -3);
  EXPECT_EQ(Text(spinner->GetText()), "0");
}

TEST_F(Panel, ALabelShowsAValueInTheCurrentUnit) {
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
  const struct {
    TypeOfUnit kind;
    double value;
    const char* shown;
  } cases[] = {{LengthUnit, 25, "2.5cm"},    {AngleUnit, 90, "90deg"},         {InverseLengthUnit, 0.1, "1cm-1"},
               {PercentUnit, 12.5, "12.5%"}, {InverseLength2Unit, 0.1, "0.1"}, {InverseLengthUnit, 0, "0cm-1"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.shown);
    auto* label = new VEXKyDlgUnitValueLabel(panel, "Label", c.kind, 0);
    label->SetMagnitudeValue(c.value);
    EXPECT_EQ(Text(label->GetTitle()), c.shown);
    label->SetToErrorValue();
    EXPECT_EQ(Text(label->GetTitle()), "--");
  }
}

TEST_F(Panel, ALengthSliderHasMetresForTheHost) {
  auto* slider = new VEXKyDlgSlider(panel, "Slider", 0, LengthUnity);
  slider->SetRange(0, 500, 5);
  // The host works in metres, so 0.21 is 210 millimetres. The range of 500 in 5 steps has stops at
  // each 100, and the nearest is 200.
  driver.Slide("Slider", 0.21);
  EXPECT_EQ(slider->GetCurrentValue(), 200);
  float minimum, maximum;
  int steps;
  slider->GetRange(minimum, maximum, steps);
  EXPECT_EQ(maximum, 500);
  EXPECT_EQ(steps, 5);
  slider->SetCurrentValue(250, 0);
  // The qualified call reads the value of the base class, where 250 millimetres are 0.25. A value
  // set by program is not moved to a stop.
  EXPECT_EQ(slider->VEXDlgSlider::GetCurrentValue(), 0.25F);
}

TEST_F(Panel, ALengthSliderWritesWhatASpinnerDoes) {
  const struct {
    const char* unit;
    float value;
    const char* shown;
  } cases[] = {{"mm", 250, "250mm"},   {"cm", 125, "12.5cm"},    {"m", 125, "0.125m"},
               {"in", 12.7F, "0.5in"}, {"in", 100, "3.93701in"}, {"ft", 100, "0.328084ft"}};
  for (const auto& c : cases) {
    VEXPqxSettings::SetCurrentUnit("LENGTH", c.unit);
    auto* slider = new VEXKyDlgSlider(panel, "Slider", 0, LengthUnity);
    slider->SetRange(0, 500, 5);
    slider->SetCurrentValue(c.value, 0);
    auto* spinner = new VEXKyDlgSpinner(panel, "Spinner", 0, LengthUnit);
    spinner->SetMinMaxStep(0, 500, 1);
    spinner->SetValue(c.value);
    EXPECT_EQ(spinner->GetText(), c.shown);
    std::ostringstream picture;
    slider->WriteSvg(picture);
    // The angle brackets make the text the whole content of an element, so a longer number that
    // ends in the same digits does not match.
    EXPECT_NE(picture.str().find('>' + std::string(c.shown) + '<'), std::string::npos) << picture.str();
  }
}
