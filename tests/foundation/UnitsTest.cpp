/*
 * Checks how lengths, angles, curvatures and plain numbers are converted, rounded and written. The
 * free functions follow the current units in VEXPqxSettings, which is shared by the whole process
 * and is therefore reset after each test and between the cases of a table. The management services
 * give the same conversions through an interface, but follow the user's units only if an
 * environment variable was set when the library was loaded, so that side is tested in a process of
 * its own.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "VEXIKyUnitManagementServices.h"
#include "VEXKyUnicodeString.h"
#include "VEXKyUnitManagementServicesImpl.h"
#include "VEXKyUnitServices.h"
#include "VEXMathConstant.h"
#include "VEXPqxSettings.h"

namespace {

class Units : public testing::Test {
protected:
  void TearDown() override { VEXPqxSettings::Reset(); }
};

using Conversion = HRESULT (*)(double, double&);
using Writing = HRESULT (*)(double, VEXUnicodeString&, VEXKyUnitSuffixDisplay);

} // namespace

TEST_F(Units, ConvertThereAndBack) {
  // The type Conversion also picks the overload, since GetLengthInCurrentUnit exists for numbers
  // and for texts. The curvature shows the direction: 0.01 per mm is 10 per m.
  struct {
    const char *magnitude, *unit;
    Conversion there, back;
    double model, shown;
  } const cases[] = {{"LENGTH", "mm", GetLengthInCurrentUnit, GetLengthInMM, 25.4, 25.4},
                     {"LENGTH", "in", GetLengthInCurrentUnit, GetLengthInMM, 25.4, 1},
                     {"ANGLE", "deg", GetAngleInCurrentUnit, GetAngleInDegrees, 45, 45},
                     {"ANGLE", "rad", GetAngleInCurrentUnit, GetAngleInDegrees, 45, VEXPI / 4},
                     {"CURVATURE", "m-1", GetCurvatureInCurrentUnit, GetCurvatureIn_MM, 0.01, 10}};
  for (const auto& c : cases) {
    VEXPqxSettings::SetCurrentUnit(c.magnitude, c.unit);
    double shown = 0, model = 0;
    EXPECT_EQ(c.there(c.model, shown), S_OK);
    EXPECT_NEAR(shown, c.shown, 1e-12) << c.unit;
    EXPECT_EQ(c.back(shown, model), S_OK);
    EXPECT_NEAR(model, c.model, 1e-12) << c.unit;
    // Without the magnitude both directions fail, and the result keeps the number from before.
    VEXPqxSettings::SetAvailable(c.magnitude, 0);
    EXPECT_EQ(c.there(7, shown), E_FAIL);
    EXPECT_EQ(c.back(7, model), E_FAIL);
    EXPECT_NEAR(shown, c.shown, 1e-12);
    VEXPqxSettings::Reset();
  }
}

TEST_F(Units, LeaveMarkedLengthsAlone) {
  VEXPqxSettings::SetCurrentUnit("LENGTH", "m");
  // Converted in place, with the same array as input and output. The last argument is the mark: an
  // element equal to it is passed over, while 1000 and 1 become 1 and 0.001.
  double lengths[] = {1000, VEXMathInfinite, 1};
  EXPECT_EQ(GetLengthsInCurrentUnit(3, lengths, lengths, &VEXMathInfinite), S_OK);
  EXPECT_NEAR(lengths[0], 1, 1e-12);
  EXPECT_EQ(lengths[1], VEXMathInfinite);
  EXPECT_NEAR(lengths[2], 0.001, 1e-12);
}

TEST_F(Units, WriteValuesWithAndWithoutTheirUnit) {
  struct {
    Writing write;
    double value;
    VEXKyUnitSuffixDisplay suffix;
    const char* text;
    const char* plain; // when the host has no parameters
  } const cases[] = {
      {GetLengthInCurrentUnit, 25.4, VEXKyWithoutUnitSuffix, "1", "1"},
      {GetLengthInCurrentUnit, 25.4, VEXKyWithUnitSuffix, "1in", "1"},
      {GetAngleInCurrentUnit, 12.5, VEXKyWithUnitSuffix, "12.5deg", "12.5"},
      {GetCurvatureInCurrentUnit, 0.01, VEXKyWithUnitSuffix, "0.01mm-1", "0.01"},
  };
  for (const auto& c : cases) {
    VEXPqxSettings::SetCurrentUnit("LENGTH", "in");
    VEXUnicodeString text;
    EXPECT_EQ(c.write(c.value, text, c.suffix), S_OK);
    EXPECT_STREQ(text.ConvertToChar(), c.text);
    // Without the factory the call fails but still writes the number, already converted and with
    // no unit: 25.4 gives "1" where "1in" stood before.
    VEXPqxSettings::SetAvailable("FACTORY", 0);
    EXPECT_EQ(c.write(c.value, text, c.suffix), E_FAIL);
    EXPECT_STREQ(text.ConvertToChar(), c.plain);
    VEXPqxSettings::Reset();
  }
  VEXUnicodeString symbol;
  EXPECT_EQ(GetCurrentCurvatureUnit(symbol), S_OK);
  EXPECT_STREQ(symbol.ConvertToChar(), "mm-1");
}

TEST(NumericTexts, AreShortWithExponentsInStepsOfThree) {
  // Digits beyond the limit are cut, not rounded: 12345.6 gives "12.345e3" and 0.000123456 gives
  // "0.000123". Exponents go in threes, so -1e308 becomes "-100e306", but 1e-305 at the very end
  // of the range keeps its own. Negative zero loses its sign.
  const std::pair<double, const char*> cases[] = {{0, "0"},
                                                  {-0.0, "0"},
                                                  {12345678, "12.345e6"},
                                                  {12345.6, "12.345e3"},
                                                  {1234, "1234"},
                                                  {0.5, "0.5"},
                                                  {1.2, "1.2"},
                                                  {12.3, "12.3"},
                                                  {0.000123456, "0.000123"},
                                                  {0.0000123456, "12.345e-6"},
                                                  {-0.0000123456, "-12.345e-6"},
                                                  {5e300, "5e300"},
                                                  {1e-305, "1e-305"},
                                                  {INFINITY, "inf"},
                                                  {-1e308, "-100e306"}};
  for (const auto& [value, text] : cases)
    EXPECT_STREQ(static_cast<const VEXUnicodeString&>(VEXKyUnicodeString(value)).ConvertToChar(), text);
}

TEST(NumericTexts, RoundHalfAwayFromZero) {
  const struct {
    double value;
    int decimals;
    // Some input has to pass unchanged: a negative count of decimals, numbers too large to have
    // decimals, infinity, and 400 decimals, for which a power of ten no longer fits a double.
    double rounded;
  } cases[] = {{2.345, 2, 2.35},
               {-2.345, 2, -2.35},
               {2.5, 0, 3},
               {7, -1, 7},
               {0, 3, 0},
               {1e17, 3, 1e17},
               {0.1, 400, 0.1},
               {VEXMathInfinite, 2, VEXMathInfinite},
               {INFINITY, 1, INFINITY}};
  // Taken by value, because the function rounds its argument in place and the table is const.
  for (auto [value, decimals, rounded] : cases) {
    GetValueRoundedToDecimal(value, decimals);
    EXPECT_DOUBLE_EQ(value, rounded);
  }
  // -0.001 rounds to zero, which must not keep the minus sign. The sign bit is asked for because a
  // comparison treats both zeros as equal.
  double small = -0.001;
  GetValueRoundedToDecimal(small, 2);
  EXPECT_FALSE(std::signbit(small));
}

namespace {

/// The services, through their interface.
struct Managed {
  // The order counts: the tie is built on the services, and the reference on the tie.
  VEXKyUnitManagementServicesImpl services;
  TIEVEXIKyUnitManagementServices<VEXKyUnitManagementServicesImpl> tie{&services};
  VEXIKyUnitManagementServices& ask = tie;
};

// Runs in the child process and reports through its exit code: 0 for success, otherwise the number
// of the step that failed.
int ConvertWithManagement() {
  Managed managed;
  double length = 7;
  VEXUnicodeString text = "none";
  // Before Init the number form returns S_OK and leaves the 7 alone, while the text form fails.
  if (managed.ask.GetLengthInCurrentUnit(12.5, length) != S_OK || length != 7 ||
      managed.ask.GetLengthInCurrentUnit(12.5, text, VEXKyWithUnitSuffix) != E_FAIL)
    return 1;
  managed.ask.Init();
  VEXPqxSettings::SetCurrentUnit("LENGTH", "m");
  managed.ask.GetLengthInCurrentUnit(12.5, length);
  managed.ask.GetLengthInCurrentUnit(12.5, text, VEXKyWithUnitSuffix);
  if (std::abs(length - 0.0125) > 1e-15 || !(text == "0.0125m"))
    return 2;
  // Argument and result are the same variable, so the value must be read before it is written.
  managed.ask.GetLengthInMM(length, length);
  managed.ask.GetNumberInCurrentNumericalNotation(1.23456789, text);
  if (std::abs(length - 12.5) > 1e-12 || !(text == "1.234568"))
    return 3;
  // NAN leaves the text of the previous call as it was.
  managed.ask.GetNumberInCurrentNumericalNotation(NAN, text);
  return text == "1.234568" ? 0 : 4;
}

} // namespace

TEST_F(Units, PassUnchangedWithoutUnitManagement) {
  setenv("VEXKyUnitManagementServices", "1", 1); // too late: it counts when the library is loaded
  VEXPqxSettings::SetCurrentUnit("LENGTH", "m");
  Managed managed;
  managed.ask.Init();
  double length = 0, mm = 0;
  VEXUnicodeString text, number;
  // The current unit is the metre, yet 12.5 comes back as 12.5 in both directions, and the text
  // has no unit although one is asked for.
  managed.ask.GetLengthInCurrentUnit(12.5, length);
  managed.ask.GetLengthInMM(12.5, mm);
  managed.ask.GetLengthInCurrentUnit(12.5, text, VEXKyWithUnitSuffix);
  managed.ask.GetNumberInCurrentNumericalNotation(1e300, number);
  unsetenv("VEXKyUnitManagementServices");
  EXPECT_EQ(length, 12.5);
  EXPECT_EQ(mm, 12.5);
  EXPECT_STREQ(text.ConvertToChar(), "12.5");
  EXPECT_STREQ(number.ConvertToChar(), "1e+300");
}

TEST_F(Units, FollowTheUserWithUnitManagement) {
  // Set before the child starts, because the child inherits the environment and the library looks
  // at it while loading.
  setenv("VEXKyUnitManagementServices", "", 1);
  testing::FLAGS_gtest_death_test_style = "threadsafe"; // a process of its own, which loads the library anew
  // _Exit ends the child at once with the result as its code, without running exit handlers or
  // static destructors.
  EXPECT_EXIT(std::_Exit(ConvertWithManagement()), testing::ExitedWithCode(0), "");
  unsetenv("VEXKyUnitManagementServices");
}
