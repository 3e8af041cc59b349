/*
 * Checks a field that holds several lengths and edits them in a panel with an input line, a list
 * and a spinner. The fixture fills the field and opens its panel, and reads both events on the
 * way, so each test that uses it starts with an empty record. Values are compared twice: as the
 * texts of the lines and as the numbers the field gives back.
 */
#include "Panel.h"
#include "VEXDlgSelectorList.h"
#include "VEXDlgSpinner.h"
#include "VEXKyDlgMultiValueSelector.h"

namespace {

/// A field for lengths with its panel open, which holds 10 and 20.5.
struct MultiValue : Panel {
  MultiValue() : field(new VEXKyDlgMultiValueSelector(panel, "Field", 0)) {
    VEXRawColldouble values;
    values.Append(10);
    values.Append(20.5);
    // The second argument asks for notification, which is why Modify is heard; a 0 is passed where
    // no event is wanted.
    EXPECT_EQ(field->SetValues(values, 1), S_OK);
    EXPECT_EQ(Heard(), Events{"Modify"});
    driver.Push("PushBMulti");
    EXPECT_EQ(Heard(), Events{"BagOpen"});
  }
  Events Heard() { // without what all of them are called
    Events events;
    for (const std::string& event : witness.Heard())
      events.push_back(event.substr(21, event.size() - 26));
    return events;
  }
  std::string Lines() {
    std::string lines;
    const auto* list = driver.Widget<VEXDlgSelectorList>("ValueList");
    for (int i = 0; i < list->GetLineCount(); ++i)
      lines += Text(list->GetLine(i)) + " ";
    return lines;
  }
  // Takes the first character of the line, so it serves for counts from 0 to 9.
  std::string Count() { return Text(driver.Widget<VEXDlgSelectorList>("ValueSelector")->GetLine(0)).substr(0, 1); }

  VEXKyDlgMultiValueSelector* field;
};

} // namespace

TEST_F(MultiValue, ValuesAreTypedOnceEach) {
  // Three of the five entries count. The typed 20.5 gets a line beside 20.500mm, but the repeated
  // 1234.568 and the word are dropped, which gives five lines and three Modify events.
  for (const char* typed : {"20.5", "1234.567", "1234.568", "1234.568", "none"})
    driver.Type("InputValue", typed);
  EXPECT_EQ(Lines(), "10.000mm 20.500mm 20.5mm 1234.567mm 1234.568mm ");
  EXPECT_EQ(Count(), "5");
  EXPECT_EQ(Heard(), (Events{"Modify", "Modify", "Modify"}));
  VEXRawColldouble values;
  EXPECT_EQ(field->GetValues(values), S_OK);
  // The collection counts from one, so 5 is the last value.
  EXPECT_EQ(values[5], 1234.568);
}

TEST_F(MultiValue, ValuesComeBackAsTheyWereGiven) {
  // With the three decimals of a line, 0.0004 would read 0.000, so the values cannot come from the
  // texts. The arrow changes the fourth one, and the first three must still be equal to the last
  // bit.
  const double given[] = {12.3456, 1 / 3., 0.0004, 1e6};
  VEXRawColldouble values, back;
  for (const double value : given)
    values.Append(value);
  field->SetValues(values, 0);
  driver.Select("ValueList", 3);
  driver.Arrow("SpinEditValue", 1);
  field->GetValues(back);
  ASSERT_EQ(back.Size(), 4);
  for (int i = 0; i < 3; ++i)
    EXPECT_EQ(back[i + 1], given[i]);
  EXPECT_NEAR(back[4], 1e6, 1);
}

TEST_F(MultiValue, ASelectedValueIsEditedOrRemoved) {
  // The spinner is out of use while no line is selected, and the driver then throws.
  EXPECT_THROW(driver.Type("SpinEditValue", "5"), std::runtime_error);
  driver.Select("ValueList", 1);
  EXPECT_EQ(driver.Widget<VEXDlgSpinner>("SpinEditValue")->GetValue(), 20.5);
  driver.Type("SpinEditValue", "7");
  EXPECT_EQ(Lines(), "10.000mm 7mm ");
  driver.Push("PBRemove");
  EXPECT_EQ(Lines(), "10.000mm ");
  driver.Push("PBRemove"); // nothing is selected, but it is told
  EXPECT_EQ(Lines(), "10.000mm ");
  driver.Select("ValueList", 0);
  driver.Push("InputValue"); // a click into the editor lets go of the line
  EXPECT_THROW(driver.Type("SpinEditValue", "5"), std::runtime_error);
  driver.Push("PBRemoveAll");
  EXPECT_EQ(Count(), "0");
  // Remove is sent by the push that removes 7, by the one with nothing selected and by the one
  // that removes all.
  EXPECT_EQ(Heard(), (Events{"Modify", "Remove", "Remove", "Remove"}));
}

// The spinner shows the line selected last, 20.5, and typing 7 changes that one and leaves 10
// alone.
TEST_F(MultiValue, OfSeveralSelectedValuesTheOneShownIsEdited) {
  driver.Select("ValueList", 0);
  driver.Select("ValueList", 1, true);
  EXPECT_EQ(driver.Widget<VEXDlgSpinner>("SpinEditValue")->GetValue(), 20.5);
  driver.Type("SpinEditValue", "7");
  EXPECT_EQ(Lines(), "10.000mm 7mm ");
}

TEST_F(MultiValue, ThePanelClosesInThreeWays) {
  unsigned char open = 0;
  field->GetMultiValueBagOpenState(open);
  EXPECT_EQ(open, 1);
  driver.Close();
  driver.Push("PushBMulti");
  // Closing by program sends nothing, so the record holds just the user's closing and opening.
  field->CloseValueListDialog();
  field->GetMultiValueBagOpenState(open);
  EXPECT_EQ(open, 0);
  EXPECT_EQ(Heard(), (Events{"BagClose", "BagOpen"}));
  field->SetBagButtonSensitivity(VEXDlgDisable);
  // An unknown sensitivity is answered with S_OK but changes nothing, and the button stays
  // disabled.
  EXPECT_EQ(field->SetBagButtonSensitivity(7), S_OK);
  EXPECT_THROW(driver.Push("PushBMulti"), std::runtime_error);
  // An empty collection is answered with E_FAIL, yet the field is empty afterwards and sends no
  // event.
  EXPECT_EQ(field->SetValues({}, 1), E_FAIL);
  EXPECT_EQ(Count(), "0");
  EXPECT_TRUE(Heard().empty());
}

TEST(MultiValueField, WithoutAnApplicationThereIsNoPanel) {
  // No panel owns this field, so the variable takes it over and releases it.
  const auto field = VEXVar<VEXDialog>::Take(new VEXKyDlgMultiValueSelector(nullptr, "Field", 0));
  VEXRawColldouble values;
  EXPECT_EQ(static_cast<VEXKyDlgMultiValueSelector&>(*field).GetValues(values), E_FAIL);
}
