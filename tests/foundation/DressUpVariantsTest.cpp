/*
 * Drives the handler of dress-up variants through its public calls and, beside it, edits the two
 * repositories where it keeps them, one for default and one for user variants. A variant's name
 * goes into a list with a count, its values under keys made of the name and a suffix, such as
 * "Wing" + "CPCClr". The fixture starts the settings afresh before it fetches the handler, and
 * Restart fetches it again where a test needs a new one.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <functional>

#include "VEXKyDressUpSettingsHandler.h"

namespace {

class DressUpTest : public testing::Test {
protected:
  DressUpTest() {
    VEXSysSettingRepository::StartAfresh();
    Restart();
  }
  using Handler = VEXKyDressUpSettingsHandler;
  using Values = VEXKyDressUpValues;
  Handler::Names NamesOf(Handler::Type type) {
    Handler::Names names;
    EXPECT_EQ(handler->GetVariantNames(type, names), S_OK);
    return names;
  }
  /// As in a new process.
  void Restart() {
    // The held reference is dropped first: fetching the next handler while the old one is still
    // referenced could hand back the same object, with its state.
    handler = VEXVar<Handler>();
    handler = VEXVar<Handler>::Take(Handler::GetSettingsHandler());
  }
  VEXVar<Handler> handler;
};

} // namespace

TEST_F(DressUpTest, VariantsAreWrittenReadAndDeleted) {
  EXPECT_EQ(NamesOf(Handler::DefaultVariants).Size(), 4);
  Values all;
  ASSERT_EQ(handler->GetDressUpValues(Handler::DefaultVariants, "AllDressUpVariants", all), S_OK);
  for (const auto element : {Values::CurveControlPoints, Values::SurfaceControlPoints, Values::FaceControlPoints}) {
    unsigned char shown = 0;
    all.GetEnabled(element, shown); // of the variant that is about it
    EXPECT_EQ(shown, 1) << element;
  }
  Values curves;
  ASSERT_EQ(handler->GetDressUpValues(Handler::DefaultVariants, "Curves", curves), S_OK);
  unsigned char on = 0;
  curves.GetEnabled(Values::CurveControlPoints, on);
  EXPECT_EQ(on, 1);

  Values values;
  values.Reset();
  values.SetNumberOfIsocurves(Values::FaceIsoCurves, 4, 5);
  values.SetViewMode(Values::WiresMode, 2);
  EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "Wing", values), S_OK);
  values.SetViewMode(Values::WiresMode, 0); // leaves what is stored
  EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "Wing", values), S_OK);
  Values read;
  EXPECT_EQ(handler->GetDressUpValues(Handler::UserVariants, "Wing", read), S_OK);
  int u = 0, v = 0, mode = 0;
  read.GetNumberOfIsocurves(Values::FaceIsoCurves, u, v);
  read.GetViewMode(Values::WiresMode, mode);
  // One number checks three: u 4, v 5 and mode 2 give 400 + 50 + 2. Had the later mode 0 been
  // stored, it would be 450.
  EXPECT_EQ(u * 100 + v * 10 + mode, 452);
  VEXVisPropertiesValues look;
  read.GetVisProperties(Values::SurfaceIsoCurves, look);
  unsigned r, g, b;
  look.GetColor(r, g, b);
  EXPECT_EQ(r, 128u);

  // "Wind" was never stored: deleting an unknown name succeeds and must leave "Wing" alone.
  EXPECT_EQ(handler->DeleteVariant(Handler::UserVariants, "Wind"), S_OK);
  EXPECT_EQ(handler->DeleteVariant(Handler::UserVariants, "Wing"), S_OK);
  EXPECT_EQ(handler->GetDressUpValues(Handler::UserVariants, "Wing", read), E_FAIL);
  EXPECT_EQ(VEXSettingRepository::GetRepository("DressUpUserVariantsSettings")->IsPresent("WingCPCClr", nullptr), 0);
}

TEST_F(DressUpTest, AVariantWhoseKeysAreThoseOfAnotherIsRefused) {
  Values values;
  EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "Wing", values), S_OK);
  // Name and suffix are joined without a separator, so a name that ends in the first letters of a
  // suffix can give the key of another variant.
  EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "WingS", values), E_FAIL); // "WingS" + "Chk"
  EXPECT_EQ(NamesOf(Handler::UserVariants).Size(), 1);
  EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "Wings", values), S_OK);
}

TEST_F(DressUpTest, OneDamagedEntryCostsNoOtherVariant) {
  VEXSysSettingRepository* store = VEXSettingRepository::GetRepository("DressUpUserVariantsSettings");
  // Against three stored names these counts are too small, too large, and far too large to reserve
  // room for.
  const int wrong[] = {0, 9, 2000000000};
  const std::function<void()> damages[] = {
      [&] { store->DeleteAttr("VariantsCount"); },           [&] { store->DeleteAttr("VariantsNames"); },
      [&] { store->WriteAttr("VariantsCount", &wrong[0]); }, [&] { store->WriteAttr("VariantsCount", &wrong[1]); },
      [&] { store->WriteAttr("VariantsCount", &wrong[2]); },
  };
  Values values;
  for (const char* name : {"Mine", "Ours", "Yours"})
    EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, name, values), S_OK);
  // Each round ends by deleting "New", so the next damage again meets the same three variants. The
  // handler isn't restarted in between.
  for (const auto& damage : damages) {
    damage();
    EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "New", values), S_OK);
    const Handler::Names names = NamesOf(Handler::UserVariants);
    ASSERT_EQ(names.Size(), 4);
    // Names count from 1: "Yours" is still the third, with "New" after it.
    EXPECT_EQ(names[3], "Yours");
    EXPECT_EQ(handler->DeleteVariant(Handler::UserVariants, "New"), S_OK);
  }
}

TEST_F(DressUpTest, DefaultVariantsAreMadeAnewWhenTheirNumberIsWrong) {
  VEXSysSettingRepository* store = VEXSysSettingRepository::GetRepository("DressUpDefaultVariantsSettings");
  constexpr const char* noVariantOfAll = "VEXKyDressUpNewDefaultVariant_OLD_DEPRECATED";
  // While this variable is set, three default variants are expected instead of four. The handler
  // is fetched anew after each change so that it takes notice.
  setenv(noVariantOfAll, "", 1);
  Restart();
  EXPECT_EQ(NamesOf(Handler::DefaultVariants).Size(), 3);
  const VEXUnicodeString others[] = {"One", "Two", "Three"};
  store->WriteAttr("VariantsNames", others, 3);
  Restart(); // as many as there should be
  // The stored names are as many as the expected three, so the foreign ones are taken as they are.
  EXPECT_EQ(NamesOf(Handler::DefaultVariants)[1], "One");
  Values values;
  EXPECT_EQ(handler->SetDressUpValues(Handler::DefaultVariants, "Two", values), S_OK);
  unsetenv(noVariantOfAll);
  Restart();
  // Now four are expected and three are stored: the list is made anew, and the values written for
  // "Two" go with the old one.
  EXPECT_EQ(NamesOf(Handler::DefaultVariants).Size(), 4);
  EXPECT_EQ(NamesOf(Handler::DefaultVariants)[4], "AllDressUpVariants");
  EXPECT_EQ(store->IsPresent("TwoCPCClr", nullptr), 0);
}

TEST_F(DressUpTest, OddStoredValuesAreReadWithCare) {
  VEXSysSettingRepository* store = VEXSettingRepository::GetRepository("DressUpUserVariantsSettings");
  Values values;
  values.Reset();
  values.SetNumberOfIsocurves(Values::SurfaceIsoCurves, 8, 9);
  ASSERT_EQ(handler->SetDressUpValues(Handler::UserVariants, "Odd", values), S_OK);
  const int twelve = 12, two = 2;
  const double u = 3.7, v = 2.2;
  store->WriteAttr("OddCPCPntTp", &twelve);
  store->WriteAttr("OddSSChk", &two);
  store->WriteAttr("OddISNbU", &u);
  store->DeleteAttr("OddISNbV");
  int numbers[2] = {};
  // Switched on first, so that the 0 found below can't be a leftover: it comes from the stored 2,
  // which doesn't count as on.
  values.SetEnabled(Values::SurfaceSegmentation, 1);
  ASSERT_EQ(handler->GetDressUpValues(Handler::UserVariants, "Odd", values), S_OK);
  values.GetNumberOfIsocurves(Values::SurfaceIsoCurves, numbers[0], numbers[1]);
  // U's 3.7 is ignored as well, since the pair is taken whole or not at all; the 8 and 9 already
  // in the values stay.
  EXPECT_EQ(numbers[0] * 10 + numbers[1], 89); // one of the two is missing
  unsigned char on = 1;
  values.GetEnabled(Values::SurfaceSegmentation, on);
  EXPECT_EQ(on, 0);
  VEXVisPropertiesValues look;
  values.GetVisProperties(Values::CurveControlPoints, look);
  unsigned symbol = 1;
  look.GetSymbolType(symbol);
  EXPECT_EQ(symbol, 0u);
  store->WriteAttr("OddISNbV", &v);
  handler->GetDressUpValues(Handler::UserVariants, "Odd", values);
  values.GetNumberOfIsocurves(Values::SurfaceIsoCurves, numbers[0], numbers[1]);
  // Fractions are cut, not rounded: 3.7 and 2.2 give 3 and 2, where rounding would give 42.
  EXPECT_EQ(numbers[0] * 10 + numbers[1], 32);
  // NaN has no integer value, so the pair keeps the 3 and 2 of the read before.
  const double none = NAN;
  store->WriteAttr("OddISNbV", &none);
  handler->GetDressUpValues(Handler::UserVariants, "Odd", values);
  values.GetNumberOfIsocurves(Values::SurfaceIsoCurves, numbers[0], numbers[1]);
  EXPECT_EQ(numbers[0] * 10 + numbers[1], 32);
}

TEST_F(DressUpTest, ChangesCanBeTakenBackOrReset) {
  Values values;
  values.SetEnabled(Values::CurveSegmentation, 1);
  handler->SetDressUpValues(Handler::UserVariants, "Kept", values);
  EXPECT_EQ(handler->CommitVariants(Handler::UserVariants), S_OK);
  handler->SetDressUpValues(Handler::UserVariants, "Dropped", values);
  EXPECT_EQ(handler->RollbackVariants(Handler::UserVariants), S_OK);
  EXPECT_EQ(NamesOf(Handler::UserVariants).Size(), 1);
  EXPECT_EQ(handler->ResetVariants(Handler::UserVariants), S_OK);
  EXPECT_EQ(NamesOf(Handler::UserVariants).Size(), 0);

  handler->SetDressUpValues(Handler::DefaultVariants, "Curves", values);
  // For default variants a reset restores the first values instead of emptying the list.
  EXPECT_EQ(handler->ResetVariants(Handler::DefaultVariants), S_OK);
  handler->GetDressUpValues(Handler::DefaultVariants, "Curves", values);
  unsigned char on = 1;
  values.GetEnabled(Values::CurveSegmentation, on);
  EXPECT_EQ(on, 0);

  values.SetEnabled(Values::CurveSegmentation, 1); // edits after a reset outlive the process
  handler->SetDressUpValues(Handler::DefaultVariants, "Curves", values);
  Restart();
  handler->GetDressUpValues(Handler::DefaultVariants, "Curves", values);
  values.GetEnabled(Values::CurveSegmentation, on);
  EXPECT_EQ(on, 1);
  EXPECT_EQ(NamesOf(Handler::DefaultVariants).Size(), 4);
}
