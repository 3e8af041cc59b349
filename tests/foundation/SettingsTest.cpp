/*
 * Exercises the user settings object that VEXKyDashboardSettings hands out: defaults, stored
 * forms, events, locks, reset, commit, rollback and saving. The object lives on from test to test,
 * so the fixture puts it and the repositories back before each one. Setters with a second argument
 * announce the change at once when it is 1; when it is 0 the change waits for the batch that
 * InitEvt opens and FlushEvt publishes. SettingsListener writes down what arrives, and taking its
 * list empties it, so an expectation covers only what came since the list was last taken.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <unistd.h>

#include "VEXDriver.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKyDressUpSettingsHandler.h"
#include "VEXKyUnitServices.h"
#include "VEXPHKSettings.h"
#include "VEXPqxSettings.h"
#include "VEXUILevelManager.h"

namespace {

// Writing here goes past the setters of the settings object, which reads the same repository. That
// is how a test makes the object meet values it did not put there itself.
VEXSysSettingRepository& Store() { return *VEXSysSettingRepository::GetRepository("VorlineGlobalUserSettings"); }

/// Writes down the events of the settings object.
class SettingsListener : public VEXClass<SettingsListener, VEXEventSubscriber> {
public:
  // Subscribes to the object that exists at this moment, so a test that replaces the object must
  // create its listener afterwards. Events outside this list leave no trace: an empty result means
  // that none of these six came.
  SettingsListener() {
    for (const char* event :
         {VEXKySettingCBManager::MultiModification, VEXKySettingCBManager::KeepOriginalModification,
          VEXKySettingCBManager::ControlPointShowModification, VEXKyGlobalUserSettings::MaxOrderModification(),
          VEXKyDashboardSettings::LaunchCompassTbModification(), VEXKyDashboardSettings::ToggleSelectionModification()})
      AddCallback(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings(), event, &SettingsListener::Note);
  }
  // The exchange leaves an empty list behind. A call whose result is ignored therefore drops what
  // came so far, such as the event of a preparing step.
  std::vector<std::string> Heard() { return std::exchange(_heard, {}); }

private:
  // The publisher arrives as a bare void*, so it is compared with the address of the
  // VEXBaseUnknown base, which need not be the address of the derived object.
  void Note(const char* event, void* publisher, VEXNotification*, void*, int) {
    EXPECT_EQ(publisher, static_cast<VEXBaseUnknown*>(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()));
    _heard.push_back(event);
  }
  // Kept in order of arrival, since some tests check which event came first. Strings rather than
  // pointers make the comparison go by content.
  std::vector<std::string> _heard;
};

class SettingsTest : public testing::Test {
protected:
  // The member initialiser of settings has already run, so the object exists while the
  // repositories start afresh. The keep mode is put back on the side of VEXPHKSettings, with which
  // the object shares it. The flush comes last because a reset stays pending until the next flush;
  // without it the first batch of a test would go out as MultiModification.
  SettingsTest() {
    VEXSysSettingRepository::StartAfresh();
    VEXPHKSettings::GetPHKSettings()->SetKeepMode(0, 1);
    settings->Reset();
    settings->FlushEvt();
  }
  // Not const, because two tests release the object and fetch a new one.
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
  // The three components are packed into one number for comparison: 0x8000FF stands for 128, 0 and
  // 255.
  unsigned rgb[3] = {};
  EXPECT_EQ(settings->GetFurtiveDisplayIsoCurvesColor(rgb), S_OK);
  EXPECT_EQ(rgb[0] << 16 | rgb[1] << 8 | rgb[2], 0x8000FFu);
  // Three different digits show both a changed and a swapped argument: 1 * 100 + 2 * 10 + 3 = 123
  // only if all are left as they were, although the call returns S_OK.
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
  // The same stored 5 is read as 1 for DisplayContinuity and as 5 for MaxOrder, and a stored 2
  // does not switch the magnet on.
  const int five = 5, two = 2;
  Store().WriteAttr("DisplayContinuity", &five);
  Store().WriteAttr("MaxOrder", &five);
  Store().WriteAttr("TranslatorMagnetType", &two);
  EXPECT_EQ(settings->GetContinuityShowMode(), 1);
  EXPECT_EQ(settings->GetMaxOrderValue(), 5);
  bool magnet = true;
  settings->GetTranslatorMagnetType(magnet);
  EXPECT_FALSE(magnet);
  settings->SetTranslatorMagnetType(1);
  settings->SetTranslatorMagnetType(2); // 1 alone is on
  settings->GetTranslatorMagnetType(magnet);
  EXPECT_FALSE(magnet);
  // The style comes back with the bit 8 added: 0x8000000 | 8 = 0x8000008. The default 3084 (0xC0C)
  // has this bit too.
  settings->SetDashboardStyle(0x8000000, 1);
  EXPECT_EQ(settings->GetDashboardStyle(), 0x8000008u);
}

TEST_F(SettingsTest, ABatchAnnouncesOneChangeByItsEventAndSeveralTogether) {
  SettingsListener listener;
  settings->InitEvt();
  settings->SetMaxOrderValue(7, 0);
  EXPECT_TRUE(listener.Heard().empty());
  settings->FlushEvt();
  // A batch with a single change goes out under that change's own event, not under
  // MultiModification.
  EXPECT_EQ(listener.Heard(), Events{"VEXKyGlobalUserSettingsMaxOrderModificationEvt"});

  settings->InitEvt();
  settings->SetMaxOrderValue(8, 0);
  settings->SetSingleSegmentMode(0, 0);
  settings->SetControlPointShowMode(1, 1); // at once, beside the batch
  EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::ControlPointShowModification});
  settings->FlushEvt();
  EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::MultiModification});
  // The mask can still be read after the flush and has one bit for each of the two held changes.
  // The qualified name calls the base version; the dashboard's version adds its own five bits,
  // 0xF80000000 | 0x30 = 0xF80000030.
  EXPECT_EQ(settings->VEXKyGlobalUserSettings::GetMultiModifEvt(), 0x30);
  EXPECT_EQ(settings->GetMultiModifEvt(), 0xF80000030);

  // The flush above closed the batch, so a change made with 0 is neither announced nor held for
  // the next flush.
  settings->SetMaxOrderValue(9, 0); // no batch is open
  settings->FlushEvt();
  EXPECT_TRUE(listener.Heard().empty());
}

TEST_F(SettingsTest, AResetIsAnnouncedByTheNextFlushWhateverIsRestoredMeanwhile) {
  SettingsListener listener;
  settings->SetMaxOrderValue(3, 1);
  // Drops the event of the change just made, which would otherwise be found in the list below.
  listener.Heard();
  settings->InitEvt();
  settings->Reset();
  // Opening a batch again does not forget the pending reset. The flush announces
  // MultiModification, although MaxOrder is the one value set since then.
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

// A subscriber opens and flushes a batch of its own while the outer flush is still calling
// subscribers. The outer batch must already count as published by then, or the inner flush would
// send it again.
TEST_F(SettingsTest, AListenerMayBatchChangesItself) {
  class Follower : public VEXClass<Follower, VEXEventSubscriber> {
  public:
    explicit Follower(VEXKyGlobalUserSettings& settings) : _settings(settings) {
      AddCallback(&settings, VEXKyGlobalUserSettings::MaxOrderModification(), &Follower::Follow);
    }
    int calls = 0;

  private:
    void Follow(const char*, void*, VEXNotification*, void*, int) {
      // Should the event be repeated, this ends the recursion, and the count of calls makes the
      // test fail instead of running on without end.
      if (++calls > 1)
        return;
      _settings.FlushEvt(); // nothing new
      _settings.InitEvt();
      _settings.SetControlPointShowMode(1, 0);
      _settings.FlushEvt();
    }
    VEXKyGlobalUserSettings& _settings;
  } follower(*settings);
  // Created after the follower and so called after it. The follower's inner flush reaches the
  // listener first, which is why ControlPointShowModification stands before MaxOrderModification.
  SettingsListener listener;
  settings->InitEvt();
  settings->SetMaxOrderValue(7, 0);
  settings->FlushEvt();
  EXPECT_EQ(follower.calls, 1);
  EXPECT_EQ(listener.Heard(), (Events{VEXKySettingCBManager::ControlPointShowModification,
                                      VEXKyGlobalUserSettings::MaxOrderModification()}));
}

// Three subscribers hear the same MultiModification, and the middle one runs a batch of its own.
// The mask of that inner batch must not show through to the last one, which reads 0x30 like the
// first.
TEST_F(SettingsTest, ABatchOfOneListenerLeavesTheOthersWhatTheyAreToldOf) {
  class Follower : public VEXClass<Follower, VEXEventSubscriber> {
  public:
    Follower(VEXKyGlobalUserSettings& settings, bool batches) : _settings(settings), _batches(batches) {
      AddCallback(&settings, VEXKyGlobalUserSettings::MultiModification, &Follower::Follow);
    }
    std::int64_t heard = 0;

  private:
    void Follow(const char*, void*, VEXNotification*, void*, int) {
      heard = _settings.VEXKyGlobalUserSettings::GetMultiModifEvt();
      if (!_batches)
        return;
      // The inner batch holds one change and goes out under that change's event. Follow listens to
      // MultiModification alone, so it is not entered again.
      _settings.InitEvt();
      _settings.SetRotationStep(2, 0);
      _settings.FlushEvt();
    }
    VEXKyGlobalUserSettings& _settings;
    const bool _batches;
  } first(*settings, false), batching(*settings, true), last(*settings, false);
  settings->InitEvt();
  settings->SetMaxOrderValue(7, 0);
  settings->SetSingleSegmentMode(0, 0);
  settings->FlushEvt();
  EXPECT_EQ(first.heard, 0x30);
  EXPECT_EQ(last.heard, 0x30);
}

TEST_F(SettingsTest, SomeOrAllReturnToTheAdministratorsValues) {
  settings->SetMaxOrderValue(3, 1);
  settings->SetDigitsNumber(5, 1);
  const VEXString key = "MaxOrder";
  // Takes an array of keys and its length. MaxOrder returns to 16, while the digits, which are not
  // named, keep their 5.
  settings->Reset(&key, 1);
  EXPECT_EQ(settings->GetMaxOrderValue(), 16);
  EXPECT_EQ(settings->GetDigitsNumber(), 5);
  settings->InitializeGlobalUserSettingRepository(2);
  EXPECT_EQ(settings->GetDigitsNumber(), 2);
  settings->SetKeepOriginal(3, 1);
  settings->InitializeGlobalUserSettingRepository(1);
  // Starts at -1 so that a read which finds nothing cannot pass for the expected 0.
  int stored = -1;
  Store().ReadAttr("KeepOriginal", &stored);
  EXPECT_EQ(stored, 0);
}

// The host's keep mode and the object's own follow each other in both directions, through
// VEXPHKSettings and through the static _KyKeepNoKeepMode.
TEST_F(SettingsTest, TheModeOfKeepingOriginalsIsSharedWithShapeDesign) {
  SettingsListener listener;
  // The host's modes do not map one to one: 2 and 4 read as 0, 3 and 1 read as 1, and 5 stays 5.
  // Each step changes the host's mode and must be heard exactly once.
  for (const auto& [host, own] : {std::pair(2, 0), {3, 1}, {4, 0}, {5, 5}, {1, 1}}) {
    VEXPHKSettings::GetPHKSettings()->SetKeepMode(host, 1);
    EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::KeepOriginalModification});
    EXPECT_EQ(settings->GetKeepOriginal(), own);
  }
  // In the other direction 3 stays 3. The host's mode changes along with it, yet just one event
  // may come out, not one for each side.
  settings->SetKeepOriginal(3, 1);
  EXPECT_EQ(listener.Heard().size(), 1u);
  EXPECT_EQ(VEXPHKSettings::GetPHKSettings()->GetRealKeepMode(), 3);
  EXPECT_EQ(VEXKyGlobalUserSettings::_KyKeepNoKeepMode, 3);
  // With 1 the current mode is put away. With 0, further down, it is given back: still 3, although
  // the host has moved on to 1.
  EXPECT_EQ(settings->PHVKeepModeBackUp(1), 3);
  VEXPHKSettings::GetPHKSettings()->SetKeepMode(1, 0);
  EXPECT_TRUE(listener.Heard().empty());
  VEXPHKSettings::GetPHKSettings()->SetKeepMode(1, 1); // publishes what it did not yet
  EXPECT_EQ(listener.Heard().size(), 1u);
  EXPECT_EQ(settings->PHVKeepModeBackUp(0), 3);
  settings->Rollback(); // never committed
  EXPECT_EQ(VEXKyGlobalUserSettings::_KyKeepNoKeepMode, 0);
  // The same rollback after a commit: the uncommitted 1 is dropped and the committed 3 returns,
  // where the rollback before any commit gave 0.
  settings->SetKeepOriginal(3, 1);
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

// 'V' means free and 'L' locked. A locked value withstands both the setter and a reset: MaxOrder
// stays 6 instead of becoming 9 or the default 16.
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

// Nothing is stored when the lock is set, so the lock holds the default 1 against the 0 that
// follows. Once it is lifted, the same call takes effect.
TEST_F(SettingsTest, WithoutAValueALockHoldsTheDefault) {
  EXPECT_EQ(settings->SetLockSingleSegment(1), 1);
  settings->SetSingleSegmentMode(0, 1);
  EXPECT_EQ(settings->GetSingleSegmentMode(), 1);
  EXPECT_EQ(settings->SetLockGeometry(1), 1); // is nothing but a lock
  EXPECT_EQ(settings->GetLockGeometry(), 'L');
  settings->SetLockGeometry(0);
  EXPECT_EQ(settings->GetLockGeometry(), 'V');
  settings->SetLockSingleSegment(0);
  settings->SetSingleSegmentMode(0, 1);
  EXPECT_EQ(settings->GetSingleSegmentMode(), 0);
}

TEST_F(SettingsTest, ANewObjectTakesOverWhatIsStoredAndListensToShapeDesign) {
  const int two = 2;
  const unsigned style = 5;
  Store().WriteAttr("DistanceFeedbackType", &two);
  Store().WriteAttr("DashboardStyle", &style);
  // After the release the static instance is null, so the next request builds a new object, which
  // has to read the store itself.
  settings->Release();
  EXPECT_EQ(VEXKyGlobalUserSettings::_MgReposiInstance, nullptr);
  settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  EXPECT_EQ(settings->GetFeedbackType(), 2);
  EXPECT_EQ(settings->GetCompassToolbarVisibility(), 0);
  EXPECT_EQ(settings->GetDashboardStyle(), 3084u); // each start begins with the same dashboard

  // Created only now, because it must subscribe to the new object. The keep mode set next shows
  // that the new object listens to VEXPHKSettings as the old one did.
  SettingsListener listener;
  VEXPHKSettings::GetPHKSettings()->SetKeepMode(2, 1);
  EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::KeepOriginalModification});
  settings->SetMaxOrderValue(7, 0); // a batch is open from the start
  settings->FlushEvt();
  EXPECT_EQ(listener.Heard(), Events{VEXKyGlobalUserSettings::MaxOrderModification()});
}

TEST_F(SettingsTest, TheNextProcessFindsWhatWasSaved) {
  // The process id in the name keeps test runs that go on at the same time out of each other's
  // files.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("user-settings-" + std::to_string(getpid()));
  setenv("VEXSettingPath", folder.c_str(), 1);
  settings->SetMaxOrderValue(7, 1);
  settings->SetKeepOriginal(3, 1);
  settings->SetFeedbackType(2, 1);
  settings->Save();
  settings->SetMaxOrderValue(8, 1); // not saved
  // Stands in for the end of a process: the object goes, the repositories start afresh, and the
  // static first flag is set by hand because statics outlive the object. What is then read can
  // only come from the saved files.
  settings->Release();
  VEXSysSettingRepository::StartAfresh();
  VEXKyGlobalUserSettings::_KyGlobalUserSettingfirst = 1;
  settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  EXPECT_EQ(settings->GetMaxOrderValue(), 7);
  EXPECT_EQ(settings->GetFeedbackType(), 2);
  EXPECT_EQ(VEXKyGlobalUserSettings::_KyKeepNoKeepMode, 3);
  unsetenv("VEXSettingPath");
  std::filesystem::remove_all(folder);
}

TEST_F(SettingsTest, ASecondApplicationBeginsAsTheFirst) {
  // Puts six values that an application can leave behind into one string, so a single comparison
  // covers them and a failure prints both states in full.
  const auto state = [this] {
    VEXKyDressUpSettingsHandler::Names variants;
    const auto handler = VEXVar<VEXKyDressUpSettingsHandler>::Take(VEXKyDressUpSettingsHandler::GetSettingsHandler());
    handler->GetVariantNames(VEXKyDressUpSettingsHandler::DefaultVariants, variants);
    VEXUnicodeString length;
    GetLengthInCurrentUnit(10, length, VEXKyWithUnitSuffix);
    return std::to_string(variants.Size()) + " variants, " + length.ConvertToChar() + ", style " +
           std::to_string(settings->GetDashboardStyle()) + ", feedback " + std::to_string(settings->GetFeedbackType()) +
           ", keep " + std::to_string(settings->GetKeepOriginal()) + ", level " +
           std::to_string(VEXUILevelManager::IsActive("MirrorAnalysis"));
  };
  std::string first;
  {
    VEXDriver driver;
    first = state();
    settings->SetDashboardStyle(3, 1);
    settings->SetFeedbackType(2, 1);
    settings->SetKeepOriginal(3, 1);
    VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
    VEXUILevelManager::SetActive("MirrorAnalysis", 1);
    // The first application ends with a batch open and a change held. The flush at the end of the
    // test shows that the second one does not inherit it.
    settings->InitEvt();
    settings->SetMaxOrderValue(7, 0);
  }
  VEXDriver driver;
  EXPECT_EQ(state(), first);
  SettingsListener listener;
  settings->FlushEvt();
  EXPECT_TRUE(listener.Heard().empty());
}

TEST_F(SettingsTest, WhateverIsStoredNumbersStayWhereTheyMakeSense) {
  using S = VEXKyGlobalUserSettings;
  const struct {
    const char* key;
    // One signature for getters with different return types and for the lambda that fetches its
    // number through an argument.
    std::function<double(S&)> get;
    int least, most;
  } cases[] = {{"AttenuateSpeed", &S::GetAttenuateSpeed, 1, 10},
               {"MaxOrder", &S::GetMaxOrderValue, 2, 26},
               {"DisplayDigitsNumber", &S::GetDigitsNumber, 0, 15},
               {"FurtiveDisplayIsoCurvesNbV",
                [](S& all) {
                  int lines = -1;
                  all.GetFurtiveDisplayIsoCurvesNbV(lines);
                  return lines;
                },
                0, 100}};
  // Each key is tried far below, far above and inside its range. -1000 reads as the least value
  // and 2147483647 as the most, while 5 lies within all four ranges and comes back as it is.
  for (const auto& [key, get, least, most] : cases)
    for (const auto& [stored, read] : {std::pair(-1000, least), {2147483647, most}, {5, 5}}) {
      settings->_VorlineGlobalUserSettingRepository->WriteAttr(key, &stored, 1);
      EXPECT_EQ(get(*settings), read) << key;
    }
}

TEST_F(SettingsTest, WithoutAStoreReadersGetDefaultsAndEventsStillGoOut) {
  SettingsListener listener;
  settings->SetMaxOrderValue(7, 1);
  listener.Heard();
  // The store is only set aside and is put back before the last check, since the object outlives
  // this test. The checks in between must be EXPECT: an ASSERT that failed would return and leave
  // the null pointer in place.
  VEXSysSettingRepository* store = std::exchange(settings->_VorlineGlobalUserSettingRepository, nullptr);
  double tolerance = 0;
  // The call reports failure and still fills in the default 0.5, so a caller that ignores the
  // result has a usable number.
  EXPECT_EQ(settings->GetG1Tolerance(tolerance), E_FAIL);
  EXPECT_EQ(tolerance, 0.5);
  EXPECT_EQ(settings->GetMaxOrderValue(), 16);
  EXPECT_EQ(settings->SetG1Tolerance(1), E_FAIL);
  EXPECT_EQ(settings->SetCptSelectionMode(1), E_FAIL);
  EXPECT_EQ(settings->SetTranslatorArrowType(1), S_OK);
  EXPECT_EQ(settings->GetLockMaxOrder(), 'V');
  EXPECT_EQ(settings->SetLockMaxOrder(1), 0);
  // The event goes out although the 9 cannot be stored; the old 7 is there again once the store is
  // back.
  settings->SetMaxOrderValue(9, 1);
  EXPECT_EQ(listener.Heard(), Events{VEXKyGlobalUserSettings::MaxOrderModification()});
  settings->SetFeedbackType(3, 1);
  EXPECT_EQ(settings->GetFeedbackType(), 1);
  settings->Save();
  settings->_VorlineGlobalUserSettingRepository = store;
  EXPECT_EQ(settings->GetMaxOrderValue(), 7);
}

TEST_F(SettingsTest, TheDashboardAddsItsOwnEventsToABatch) {
  SettingsListener listener;
  settings->InitEvt();
  settings->SetFeedbackType(2, 0); // has no bit
  settings->SetManipMoveMode(0, 0);
  settings->FlushEvt();
  EXPECT_EQ(listener.Heard(), Events{VEXKySettingCBManager::MultiModification});
  // SetManipMoveMode accounts for 0x20000000, and the rest is the dashboard's own part:
  // 0xF80000000 | 0x20000000.
  EXPECT_EQ(settings->GetMultiModifEvt(), 0xFA0000000);
  settings->InitEvt();
  settings->SetCompassToolbarVisibility(1, 0);
  settings->FlushEvt();
  EXPECT_EQ(listener.Heard(), Events{"VEXKyDashboardSettingsLaunchCompassTbModificationEvt"});
  EXPECT_EQ(settings->VEXKyGlobalUserSettings::GetMultiModifEvt(), 0x80000000);
  settings->SetToggleActivation(0, 1);
  EXPECT_EQ(listener.Heard(), Events{VEXKyDashboardSettings::ToggleSelectionModification()});

  settings->Rollback(); // nothing was stored yet, and the next commit stores nothing that was taken back
  // With nothing committed the rollback gives -1, not the 1 that a reset gives.
  EXPECT_EQ(settings->GetFeedbackType(), -1);
  EXPECT_EQ(settings->GetCompassToolbarVisibility(), 0);
  settings->SetFeedbackType(2, 1);
  settings->SetCompassToolbarVisibility(1, 1);
  settings->Commit();
  settings->SetFeedbackType(3, 1);
  settings->Rollback();
  EXPECT_EQ(settings->GetFeedbackType(), 2);
  EXPECT_EQ(settings->GetCompassToolbarVisibility(), 1);
}
