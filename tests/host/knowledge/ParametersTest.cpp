/*
 * Checks parameters with units from creation to display: the text they show, the text they accept,
 * the changes they announce, how long they live and how a spinner edits them. Units, trailing
 * zeros and availability are settings shared by the whole process, so the fixture resets them
 * after each test. A listener counts value notifications, and a witness attached to each parameter
 * counts the ones that have ended.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "VEXCallbackManager.h"
#include "VEXDlgSpinner.h"
#include "VEXFillDictionary.h"
#include "VEXIPqxParamFrame.h"
#include "VEXParmDictionary.h"
#include "VEXPqxNumbersDisplay.h"
#include "VEXPqxSettings.h"

namespace {

/// Stands in for the container of a part, which answers by its name.
class VEXPartContainer : public VEXClass<VEXPartContainer, VEXBaseUnknown> {};

struct Listener : VEXEventSubscriber {
  int heard = 0;
  // Adds one for a value notification and nothing for other kinds.
  void Hear(const char*, void*, VEXNotification* n, void*, int) { heard += n->IsAKindOf("VEXPqxValueNotification"); }
};

/// Ends with the parameter that it was asked of.
struct Witness : VEXClass<Witness, VEXBaseUnknown> {
  static constexpr const char* Extends = "VEXParameter";
  // Shared by all witnesses, so a test sets it to zero before it counts.
  static inline int ended = 0;
  ~Witness() override { ++ended; }
};
// Registered before main runs, so the witness is known to the dictionary when the first parameter
// is made.
const VEXFillDictionary witness(Witness::MetaObject(), Witness::MetaObject());

class Parameters : public testing::Test {
protected:
  void TearDown() override { VEXPqxSettings::Reset(); }
  // The characters belong to a temporary text; the returned string copies them before it goes.
  std::string Length(double metres) {
    return VEXParmDictionary::GetVolatileFactory()->CreateLength("", metres)->GetText().ConvertToChar();
  }
};

} // namespace

// Values are kept in metres and scaled for display, so 0.0125 reads "12.5mm". A tiny negative
// rounds to "0mm" without a sign, a very large value turns to an exponent, and NAN leaves the unit
// alone.
TEST_F(Parameters, ShowThemselvesInTheUsersUnit) {
  struct {
    const char* unit;
    int zeros;
    double metres;
    const char* text;
  } const cases[] = {{"mm", 0, 0.0125, "12.5mm"},     {"in", 0, 0.0254, "1in"},  {"mm", 1, 0.0125, "12.500mm"},
                     {"m", 0, 0.000001, "0.000001m"}, {"", 0, 0.0125, "0.0125"}, {"mm", 0, -1e-9, "0mm"},
                     {"m", 0, 2e15, "2e+15m"},        {"m", 0, NAN, "m"}};
  for (const auto& c : cases) {
    EXPECT_EQ(VEXPqxSettings::SetCurrentUnit("LENGTH", c.unit), 1);
    VEXPqxSettings::SetShowTrailingZeros(c.zeros);
    EXPECT_EQ(Length(c.metres), c.text);
  }
  EXPECT_EQ(VEXPqxSettings::SetCurrentUnit("LENGTH", "apples"), 0);
  VEXPqxSettings::Reset();
  const VEXIPqxParmFactory_var factory = VEXParmDictionary::GetVolatileFactory();
  EXPECT_STREQ(factory->CreateLength("", 0.0125)->GetTextWithoutUnit().ConvertToChar(), "12.5");
  const VEXIPqxParm_var curvature = factory->CreateParm("", VEXParmDictionary::FindMagnitude("CURVATURE"), 10);
  // Ten per metre are 0.01 per millimetre.
  EXPECT_STREQ(curvature->GetText().ConvertToChar(), "0.01mm-1");
  double number = 0;
  EXPECT_EQ(curvature->GetText().ConvertToNum(number), 1);
  EXPECT_EQ(number, 0.01);
  VEXPqxSettings::SetShowTrailingZeros(1);
  // Trailing zeros are for real numbers; an integer stays as it is.
  EXPECT_STREQ(factory->CreateInteger("", 5)->GetText().ConvertToChar(), "5");
}

TEST_F(Parameters, ReadWhatTheyShow) {
  const VEXIPqxMagnitude_var angle = VEXParmDictionary::AngleType();
  double value = 7;
  // A unit without a number, two commas, two signs, a number beyond the range of double: each is
  // refused and leaves value at 7.
  for (const char* refused : {"45 apples", "deg", "", "12,5,6", "+-5", "1e999", "inf", "nan deg"})
    EXPECT_EQ(angle->ConvertToValue(refused, value), VEXPqx::False) << refused;
  EXPECT_EQ(value, 7);
  EXPECT_EQ(angle->ConvertToValue("12,5", value), VEXPqx::True); // in any language
  // atan(1) is a quarter of pi, so divided by 45 it is one degree in radians.
  EXPECT_NEAR(value, 12.5 * std::atan(1.0) / 45, 1e-12);
  EXPECT_EQ(angle->ConvertToValue(" 45", value), VEXPqx::True);
  EXPECT_NEAR(value, std::atan(1.0), 1e-12);
  VEXPqxSettings::SetCurrentUnit("ANGLE", "rad");
  angle->ConvertToValue("45", value);
  EXPECT_EQ(value, 45);
  // A unit in the text wins over the current one: 50 grad are an eighth of a turn, even with
  // radians set.
  angle->ConvertToValue("50 grad", value);
  EXPECT_NEAR(value, std::atan(1.0), 1e-12);
}

TEST_F(Parameters, AnnounceRealChangesOnly) {
  Listener listener;
  const VEXIPqxParm_var radius = VEXParmDictionary::GetVolatileFactory()->CreateLength("MaxRadiusValue", 0.01);
  listener.AddCallback(radius, VEXIPqxParm::VALUE_CHANGED(), &Listener::Hear);
  double stored = 0;
  EXPECT_EQ(radius->GetStoredValue(stored), 1);
  // The stored value is in millimetres while GetValue answers in metres.
  EXPECT_NEAR(stored, 10, 1e-12);
  radius->SetStoredValue(20);
  radius->SetStoredValue(20);
  EXPECT_EQ(listener.heard, 1);
  EXPECT_NEAR(radius->GetValue(), 0.02, 1e-12);
  // Setting back what was just read must stay silent. Going from millimetres to metres and back
  // can round the last digit, and that must not pass for a change.
  for (int tenth = 1; tenth <= 1000; ++tenth) {
    radius->SetStoredValue(tenth / 10.0);
    const int heard = listener.heard;
    radius->SetValue(radius->GetValue());
    EXPECT_EQ(listener.heard, heard) << tenth;
  }
  radius->Unset();
  EXPECT_EQ(radius->GetStoredValue(stored), 0);
}

// Without the factory, magnitudes still convert; the length type goes only when it is switched off
// itself.
TEST_F(Parameters, DoWithoutWhatIsTakenAway) {
  VEXPqxSettings::SetAvailable("FACTORY", 0);
  EXPECT_FALSE(VEXParmDictionary::GetVolatileFactory());
  double value = 0;
  EXPECT_EQ(VEXParmDictionary::LengthType()->ConvertToValue("1", value), VEXPqx::True);
  VEXPqxSettings::SetAvailable("LENGTH", 0);
  EXPECT_FALSE(VEXParmDictionary::LengthType());
  EXPECT_TRUE(VEXPqxNumbersDisplay::DoubleToUString(INFINITY, 3, 0).IsEmpty());
}

TEST_F(Parameters, LiveAsLongAsTheirPartOrTheirHolder) {
  auto part = VEXBaseUnknown_var::Take(new VEXPartContainer);
  VEXIPqxParmFactory_var factory = part;
  ASSERT_TRUE(factory);
  EXPECT_EQ(factory, VEXIPqxParmFactory_var(part));
  // Asking for the Witness attaches one to the new parameter, and both handles are dropped at
  // once. With the volatile factory the parameter ends there; with the part's factory it stays
  // until the handles to factory and part are both released.
  const auto makeAndForget = [](const VEXIPqxParmFactory_var& factory) {
    Witness::ended = 0;
    ASSERT_TRUE(VEXVar<Witness>(factory->CreateLength("MaxRadiusValue", 0.01)));
  };
  makeAndForget(VEXParmDictionary::GetVolatileFactory());
  EXPECT_EQ(Witness::ended, 1);
  makeAndForget(factory);
  EXPECT_EQ(Witness::ended, 0);
  factory = nullptr;
  part = nullptr;
  EXPECT_EQ(Witness::ended, 1);
}

TEST_F(Parameters, AreTypedIntoAFrameThatKeepsTheirRange) {
  VEXDlgFrame panel(nullptr, "Panel");
  const VEXIPqxParm_var radius = VEXParmDictionary::GetVolatileFactory()->CreateLength("MaxRadiusValue", 0.01);
  // Zero itself is outside the range and 50 inside. Typing 80 therefore gives 50, while -3 and 0
  // have no nearest allowed value and leave the old one.
  radius->SetRange(0, 0, 50, 1);
  radius->SetStep(5);
  auto* frame = VEXIPqxParamFrame_var(radius)->CreateEditorFrame(&panel, "Radius", VEXPqxNoLabel | VEXPqxWithSpinner);
  auto* field = dynamic_cast<VEXDlgSpinner*>(frame->GetChildren().back());
  // The comma runs the act first and reads the field after it.
  const auto after = [&](auto act) { return act(), std::string(field->GetText().ConvertToChar()); };
  const struct {
    const char *typed, *shown;
  } cases[] = {{"2cm", "20mm"}, {"7", "7mm"}, {"7 apples", "7mm"}, {"80", "50mm"}, {"-3", "50mm"}, {"0", "50mm"}};
  for (const auto& c : cases)
    EXPECT_EQ(after([&] { field->UserType(c.typed); }), c.shown) << c.typed;
  EXPECT_EQ(after([&] { field->UserArrow(1); }), "50mm");
  // Two steps of 5 down from 50.
  EXPECT_EQ(after([&] { field->UserArrow(-2); }), "40mm");
  EXPECT_EQ(after([&] { radius->SetStoredValue(80000); }), "80000mm"); // the range binds the hand alone
  EXPECT_EQ(radius->GetValue(), 80);
}
