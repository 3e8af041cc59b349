#include <gtest/gtest.h>

#include <filesystem>

#include "VEXDriver.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKyDressUpSettingsHandler.h"
#include "VEXKyStretchValueServices.h"
#include "VEXPHKSettings.h"

namespace {

VEXSysSettingRepository& Store() { return *VEXSysSettingRepository::GetRepository("VorlineGlobalUserSettings"); }

/// Writes down the events of the settings object.
class SettingsListener : public VEXClass<SettingsListener, VEXEventSubscriber> {
public:
  SettingsListener() {
    for (const char* event :
         {VEXKySettingCBManager::MultiModification, VEXKySettingCBManager::KeepOriginalModification,
          VEXKySettingCBManager::ControlPointShowModification, VEXKyGlobalUserSettings::MaxOrderModification(),
          VEXKyDashboardSettings::LaunchCompassTbModification(), VEXKyDashboardSettings::ToggleSelectionModification()})
      AddCallback(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings(), event, &SettingsListener::Note);
  }
  std::vector<std::string> Heard() { return std::exchange(_heard, {}); }

private:
  void Note(const char* event, void* publisher, VEXNotification*, void*, int) {
    EXPECT_EQ(publisher, static_cast<VEXBaseUnknown*>(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()));
    _heard.push_back(event);
  }
  std::vector<std::string> _heard;
};

class SettingsTest : public testing::Test {
protected:
  SettingsTest() {
    VEXSysSettingRepository::StartAfresh();
    settings->Reset();
    settings->FlushEvt();
  }
  VEXKyDashboardSettings* settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  using Events = std::vector<std::string>;
};

} // namespace

TEST_F(SettingsTest, WhatIsNotStoredHasItsDefault) {
  EXPECT_EQ(settings->GetDashboardStyle(), 3084u);
  EXPECT_EQ(settings->GetMeshPointType(), 8u);
  EXPECT_EQ(settings->GetFaceMULineType(), 2u);
  EXPECT_EQ(settings->GetContinuityShowMode(), 1);
  EXPECT_EQ(settings->GetMaxOrderValue(), 16);
  unsigned rgb[3] = {};
  EXPECT_EQ(settings->GetFurtiveDisplayIsoCurvesColor(rgb), S_OK);
  EXPECT_EQ(rgb[0] << 16 | rgb[1] << 8 | rgb[2], 0x8000FFu);
  unsigned r = 1, g = 2, b = 3;
  EXPECT_EQ(settings->GetActivatedColor(r, g, b), S_OK); // has none
  EXPECT_EQ(r * 100 + g * 10 + b, 123u);
  double tolerance = 0;
  EXPECT_EQ(settings->GetG3Tolerance(tolerance), S_OK);
  EXPECT_EQ(tolerance, 15);
  EXPECT_FLOAT_EQ(settings->GetToleranceContValue(), 0.001f);
  EXPECT_FLOAT_EQ(settings->GetToleranceDevValue(), 0.1f);
}

TEST_F(SettingsTest, StoredValuesAreReadInTheirForm) {
  const int five = 5, two = 2;
  Store().WriteAttr("DisplayContinuity", &five);
  Store().WriteAttr("MaxOrder", &five);
  Store().WriteAttr("TranslatorMagnetType", &two);
  EXPECT_EQ(settings->GetContinuityShowMode(), 1);
  EXPECT_EQ(settings->GetMaxOrderValue(), 5);
  bool magnet = true;
  settings->GetTranslatorMagnetType(magnet);
  EXPECT_FALSE(magnet);
  settings->SetDashboardStyle(0x8000000, 1);
  EXPECT_EQ(settings->GetDashboardStyle(), 0x8000008u);
}

TEST_F(SettingsTest, ABatchAnnouncesOneChangeByItsEventAndSeveralTogether) {
  SettingsListener listener;
  settings->InitEvt();
  settings->SetMaxOrderValue(7, 0);
  EXPECT_TRUE(listener.Heard().empty());
  settings->FlushEvt();
  EXPECT_EQ(listener.Heard(), Events{"VEXKyGlobalUserSettingsMaxOrderModificationEvt"});

  settings->InitEvt();
  settings->SetMaxOrderValue(8, 0);
  settings->SetSingleSegmentMode(0, 0);
  settings->SetControlPointShowMode(1, 1); // at once, beside the batch
  EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::ControlPointShowModification});
  settings->FlushEvt();
  EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::MultiModification});
  EXPECT_EQ(settings->VEXKyGlobalUserSettings::GetMultiModifEvt(), 0x30);
  EXPECT_EQ(settings->GetMultiModifEvt(), 0xF80000030);

  settings->SetMaxOrderValue(9, 0); // no batch is open
  settings->FlushEvt();
  EXPECT_TRUE(listener.Heard().empty());
}

TEST_F(SettingsTest, AResetIsAnnouncedByTheNextFlushWhateverIsRestoredMeanwhile) {
  SettingsListener listener;
  settings->SetMaxOrderValue(3, 1);
  listener.Heard();
  settings->InitEvt();
  settings->Reset();
  settings->InitEvt();
  settings->SetMaxOrderValue(4, 0);
  settings->FlushEvt();
  EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::MultiModification});
  EXPECT_EQ(settings->GetFeedbackType(), 1);
  settings->InitEvt(); // works again
  settings->SetMaxOrderValue(5, 0);
  settings->FlushEvt();
  EXPECT_EQ(listener.Heard(), Events{VEXKyGlobalUserSettings::MaxOrderModification()});
}

TEST_F(SettingsTest, TheModeOfKeepingOriginalsIsSharedWithShapeDesign) {
  SettingsListener listener;
  for (const auto& [host, own] : {std::pair(2, 0), {3, 1}, {4, 0}, {5, 5}, {1, 1}}) {
    VEXPHKSettings::GetPHKSettings()->SetKeepMode(host, 1);
    EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::KeepOriginalModification});
    EXPECT_EQ(settings->GetKeepOriginal(), own);
  }
  settings->SetKeepOriginal(3, 1);
  EXPECT_EQ(listener.Heard().size(), 1u);
  EXPECT_EQ(VEXPHKSettings::GetPHKSettings()->GetRealKeepMode(), 3);
  EXPECT_EQ(VEXKyGlobalUserSettings::_KyKeepNoKeepMode, 3);
  settings->Rollback(); // never committed
  EXPECT_EQ(VEXKyGlobalUserSettings::_KyKeepNoKeepMode, 3);
  settings->Commit();
  settings->SetKeepOriginal(1, 0);
  settings->Rollback();
  EXPECT_EQ(VEXKyGlobalUserSettings::_KyKeepNoKeepMode, 3);
}

TEST_F(SettingsTest, SmallDocumentsHaveAStepOfTheirOwn) {
  VEXDriver driver;
  EXPECT_FLOAT_EQ(settings->GetManipStepValue(), 10);
  driver.Factory()->SetScaleFactor(0.5);
  EXPECT_FLOAT_EQ(settings->GetManipStepValue(), 0.01f);
  settings->SetManipStepValue(0.2f, 1);
  EXPECT_FLOAT_EQ(settings->GetManipStepValue(), 0.2f);
  driver.Factory()->SetScaleFactor(0.9);
  EXPECT_FLOAT_EQ(settings->GetManipStepValue(), 10);
}

TEST_F(SettingsTest, LocksHoldTheAdministratorsValues) {
  settings->SetMaxOrderValue(6, 1);
  EXPECT_EQ(settings->GetLockMaxOrder(), 'V');
  settings->SetLockMaxOrder(1);
  EXPECT_EQ(settings->GetLockMaxOrder(), 'L');
  settings->SetMaxOrderValue(9, 1);
  EXPECT_EQ(settings->GetMaxOrderValue(), 6);
  settings->Reset();
  EXPECT_EQ(settings->GetMaxOrderValue(), 6);
  settings->SetLockMaxOrder(0);
}

class DressUpTest : public SettingsTest {
protected:
  using Handler = VEXKyDressUpSettingsHandler;
  using Values = VEXKyDressUpValues;
  VEXVar<Handler> handler = VEXVar<Handler>::Take(Handler::GetSettingsHandler());
  Handler::Names NamesOf(Handler::Type type) {
    Handler::Names names;
    EXPECT_EQ(handler->GetVariantNames(type, names), S_OK);
    return names;
  }
};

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
  EXPECT_EQ(u * 100 + v * 10 + mode, 452);
  VEXVisPropertiesValues look;
  read.GetVisProperties(Values::SurfaceIsoCurves, look);
  unsigned r, g, b;
  look.GetColor(r, g, b);
  EXPECT_EQ(r, 128u);

  EXPECT_EQ(handler->DeleteVariant(Handler::UserVariants, "Wind"), S_OK);
  EXPECT_EQ(handler->DeleteVariant(Handler::UserVariants, "Wing"), S_OK);
  EXPECT_EQ(handler->GetDressUpValues(Handler::UserVariants, "Wing", read), E_FAIL);
  EXPECT_EQ(VEXSettingRepository::GetRepository("DressUpUserVariantsSettings")->IsPresent("WingCPCClr", nullptr), 0);
}

TEST_F(DressUpTest, AVariantWhoseKeysAreThoseOfAnotherIsRefused) {
  Values values;
  EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "Wing", values), S_OK);
  EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "WingS", values), E_FAIL); // "WingS" + "Chk"
  EXPECT_EQ(NamesOf(Handler::UserVariants).Size(), 1);
  EXPECT_EQ(handler->SetDressUpValues(Handler::UserVariants, "Wings", values), S_OK);
}

TEST_F(DressUpTest, DamagedListsOfNamesAreNotBelieved) {
  VEXSysSettingRepository* store = VEXSettingRepository::GetRepository("DressUpUserVariantsSettings");
  const VEXUnicodeString one = "Only";
  store->WriteAttr("VariantsNames", &one);
  const int few = 3, many = 2000000000;
  store->WriteAttr("VariantsCount", &few);
  EXPECT_EQ(NamesOf(Handler::UserVariants).Size(), 1);
  store->WriteAttr("VariantsCount", &many);
  Handler::Names names;
  EXPECT_EQ(handler->GetVariantNames(Handler::UserVariants, names), E_FAIL);
}

TEST_F(SettingsTest, AStretchedViewSaysSo) {
  VEXDriver driver;
  VEXVizViewer* viewer = driver.View()->GetCore();
  const auto texts = [&] {
    int count = 0;
    driver.View()->Draw();
    for (const VEXDrawnItem& item : viewer->GetDrawnItems())
      count += item.kind == VEXDrawnItem::Writing;
    return count;
  };
  VEXKyStretchValueServices label;
  for (const auto& [mode, ratio, expected] : {std::tuple(0, 2.0f, 0), {1, 2.0f, 1}, {1, 1.0f, 0}, {2, 2.0f, 0}}) {
    settings->SetStretchMode(mode);
    label.ShowStretchString(ratio, viewer);
    EXPECT_EQ(texts(), expected) << mode << " " << ratio;
    label.RemoveStretchRep(viewer);
    EXPECT_EQ(texts(), 0);
  }
}
