/*
 * Checks, setting by setting, that the dashboard settings keep and announce what is written to
 * them. A table pairs the setters that raise events with the event and its bit; a Listener
 * subscribed to those events shows whether they arrive at once or when FlushEvt is called. The
 * setters tested without events are paired with their getters in a RoundTrip, which writes a
 * different number through each before it reads any, so that two settings sharing a key give
 * themselves away.
 */
#include <gtest/gtest.h>

#include <functional>

#include "VEXKyDashboardSettings.h"

namespace {

using S = VEXKyDashboardSettings;

struct Announced {
  // `now` is the setter's second argument: 1 sends the event at once, 0 holds it back until
  // FlushEvt.
  std::function<void(S&, int now)> change;
  const char* event;
  // The event's bit in GetMultiModifEvt, or 0 if it leaves no bit there.
  unsigned bit;
};

/// Changes a setting through its setter.
template <class Result, class Owner, class T> auto Of(Result (Owner::*set)(T, int)) {
  // The setters take different types, so T is deduced from the setter and 1 is converted to it
  // explicitly. Owner is deduced as well, because a pointer to an inherited member has the type of
  // the class that declares it.
  return [set](S& settings, int now) { (settings.*set)(T(1), now); };
}

// The table is built on the first call and shared by the listener and the test, so both go through
// the same events. Some events are named by functions and others by constants, hence the uneven
// parentheses. The last four have no bit.
const std::vector<Announced>& AllAnnounced() {
  static const std::vector<Announced> all = {
      {Of(&S::SetToleranceImposeMode), S::ToleranceImposeModification(), 0x2},
      {Of(&S::SetToleranceDevValue), S::ToleranceDeviationModification(), 0x4},
      {Of(&S::SetToleranceContValue), S::TolerConstraintModification(), 0x8},
      {Of(&S::SetMaxOrderValue), S::MaxOrderModification(), 0x10},
      {Of(&S::SetSingleSegmentMode), S::SingleSegmentModification(), 0x20},
      {Of(&S::SetAutoDetectCoordShowMode), S::AutoDetectCoordShowModification(), 0x40},
      {Of(&S::SetAutoDetectSearchDressingMode), S::AutoDetectSearchDressingModification(), 0x80},
      {Of(&S::SetAutoDetectSnapMode), S::AutoDetectSnapModification, 0x100},
      {Of(&S::SetUpdateOnMouseRelease), S::UpdateOnMouseReleaseModification(), 0x1000},
      {Of(&S::SetKeepMode), S::KeepOriginalModification, 0x2000},
      {Of(&S::SetAttenuateFactor), S::AttenuateSpeedModification, 0x4000},
      {Of(&S::SetControlPointShowStatus), S::ControlPointShowModification, 0x8000},
      {Of(&S::SetTensionShowStatus), S::TensionShowModification, 0x10000},
      {Of(&S::SetContinuityShowStatus), S::ContinuityShowModification, 0x20000},
      {Of(&S::SetCurvatureShowMode), S::CurvatureShowModification(), 0x40000},
      {Of(&S::SetCouplingPointShowStatus), S::CouplingPointShowModification, 0x80000},
      {Of(&S::SetOrderShowStatus), S::OrderShowModification, 0x100000},
      {Of(&S::SetDigitsNumber), S::DigitsNumberModification(), 0x200000},
      {Of(&S::SetAttenuateCoefficient), S::AttenuateCoefModification(), 0x400000},
      {Of(&S::SetRotationStepValue), S::RotationStepModification(), 0x800000},
      {Of(&S::SetDashboardComposition), S::DashboardStyleModification, 0x1000000},
      {Of(&S::SetFreezeSnap), S::FreezeSnapModification(), 0x2000000},
      {Of(&S::SetInNewBodyMode), S::NewOpenBodyModification, 0x4000000},
      {Of(&S::SetTempAnalysisMode), S::TemporyAnalysisModification, 0x8000000},
      {Of(&S::SetTranslationStepValue), S::ManipStepModification(), 0x10000000},
      {Of(&S::SetStepMode), S::ManipMoveModeModification(), 0x20000000},
      {Of(&S::SetManipLaunchSnapMode), S::ManipLaunchSnapModification(), 0x40000000},
      {Of(&S::SetCompassToolbarVisibility), S::LaunchCompassTbModification(), 0x80000000},
      {Of(&S::SetCompassOrientCmdStatus), S::SetCompassOrientationModification(), 0},
      {Of(&S::SetCompassResetStatus), S::ResetCompassOrientationModification(), 0},
      {Of(&S::SetPositionFeedbackMode), S::FeedbackTypeModification(), 0},
      {Of(&S::ActivateToggleSelection), S::ToggleSelectionModification(), 0},
  };
  return all;
}

class Listener : public VEXClass<Listener, VEXEventSubscriber> {
public:
  // Subscribes to the whole table, so that a setter which raises another setting's event, or a
  // second one, is noticed too.
  explicit Listener(S& settings) {
    for (const Announced& one : AllAnnounced())
      AddCallback(&settings, one.event, &Listener::Note);
  }
  // Event names in order of arrival; the test empties it before each change.
  std::vector<std::string> heard;

private:
  void Note(const char* event, void*, VEXNotification*, void*, int) { heard.push_back(event); }
};

/// Writes a value of its own into each setting, then looks for it there.
class RoundTrip {
public:
  explicit RoundTrip(S& settings) : _settings(settings) {}

  // For getters that return the value. The setter and getter are captured by copy since the
  // parameters end with this call, and `this` is captured too, so the object must stay where it is
  // until Check has run.
  template <class Answer, class T, class G>
  void Add(Answer (VEXKyGlobalUserSettings::*set)(T), G (VEXKyGlobalUserSettings::*get)()) {
    Add([=, this](int n) { (_settings.*set)(T(n)); }, [=, this] { return static_cast<int>((_settings.*get)()); });
  }
  // For getters that fill an argument. The value starts at zero, so a getter that writes nothing
  // gives 0, which Check never expects, as its numbers start at 10.
  template <class Answer, class T, class G>
  void Add(Answer (VEXKyGlobalUserSettings::*set)(T), HRESULT (VEXKyGlobalUserSettings::*get)(G&)) {
    Add([=, this](int n) { (_settings.*set)(T(n)); },
        [=, this] {
          G value{};
          (_settings.*get)(value);
          return static_cast<int>(value);
        });
  }
  // For colours passed as three numbers in an array. Blue carries the setting's number and red is
  // 0, so the sum gives the number back: 12 + 0 = 12. If the 1 of green came back as red, it would
  // be 13.
  template <class Answer>
  void Add(Answer (VEXKyGlobalUserSettings::*set)(const unsigned*), Answer (VEXKyGlobalUserSettings::*get)(unsigned*)) {
    Add(
        [=, this](int n) {
          const unsigned rgb[] = {0, 1, static_cast<unsigned>(n)};
          (_settings.*set)(rgb);
        },
        [=, this] {
          unsigned rgb[3] = {};
          (_settings.*get)(rgb);
          return static_cast<int>(rgb[2] + rgb[0]);
        });
  }
  void Add(HRESULT (VEXKyGlobalUserSettings::*set)(unsigned, unsigned, unsigned),
           HRESULT (VEXKyGlobalUserSettings::*get)(unsigned&, unsigned&, unsigned&)) {
    Add([=, this](int n) { (_settings.*set)(0, 1, static_cast<unsigned>(n)); },
        [=, this] {
          unsigned r = 0, g = 0, b = 0;
          (_settings.*get)(r, g, b);
          return static_cast<int>(b + r);
        });
  }
  // Writes everything before reading anything: if settings 0 and 1 shared a key, the 11 of the
  // second would replace the 10 of the first and be read for both. Reading after each write would
  // miss this. The 64 settings added below get the numbers 10 to 73.
  void Check() {
    for (std::size_t i = 0; i < _writes.size(); ++i)
      _writes[i](static_cast<int>(i) + 10);
    for (std::size_t i = 0; i < _reads.size(); ++i)
      EXPECT_EQ(_reads[i](), static_cast<int>(i) + 10) << "setting " << i;
  }

private:
  // Writer and reader of a setting have the same index in the two vectors, on which Check relies.
  void Add(std::function<void(int)> write, std::function<int()> read) {
    _writes.push_back(std::move(write));
    _reads.push_back(std::move(read));
  }
  S& _settings;
  std::vector<std::function<void(int)>> _writes;
  std::vector<std::function<int()>> _reads;
};

} // namespace

TEST(SettingKeysTest, EachAnnouncedSettingHasItsEventAndItsBit) {
  VEXSysSettingRepository::StartAfresh();
  S& settings = *S::GetKyDashboardSettings();
  Listener listener(settings);
  for (const Announced& one : AllAnnounced())
    for (const int now : {0, 1}) {
      listener.heard.clear();
      // Starts collecting afresh: the bit left by the round with 0 must not be seen in the round
      // with 1.
      settings.InitEvt();
      one.change(settings, now);
      // Both rounds write the same 1, so the event is expected even if the setting doesn't change.
      EXPECT_EQ(listener.heard.size(), static_cast<std::size_t>(now)) << one.event;
      settings.FlushEvt();
      // One event in both rounds: the flush sends the one held back, and doesn't repeat the one
      // already sent.
      EXPECT_EQ(listener.heard, std::vector<std::string>{one.event});
      // The bits tell only of events held back, and can still be read after the flush. The
      // qualified name calls the base class's own version, whatever S declares under that name.
      EXPECT_EQ(settings.VEXKyGlobalUserSettings::GetMultiModifEvt(), now ? 0 : one.bit) << one.event;
    }
}

TEST(SettingKeysTest, EachSilentSettingHasAKeyOfItsOwn) {
  VEXSysSettingRepository::StartAfresh();
  RoundTrip all(*S::GetKyDashboardSettings());
  // These calls only record the pairs; nothing is written until Check. A failure names its setting
  // by the index, counted from 0 in this order.
  all.Add(&S::SetMeshUColor, &S::GetMeshUColor);
  all.Add(&S::SetMeshVColor, &S::GetMeshVColor);
  all.Add(&S::SetMeshULineType, &S::GetMeshULineType);
  all.Add(&S::SetMeshVLineType, &S::GetMeshVLineType);
  all.Add(&S::SetMeshUThickness, &S::GetMeshUThickness);
  all.Add(&S::SetMeshVThickness, &S::GetMeshVThickness);
  all.Add(&S::SetMeshPointColor, &S::GetMeshPointColor);
  all.Add(&S::SetMeshPointType, &S::GetMeshPointType);
  all.Add(&S::SetMeshPointFeedBack, &S::GetMeshPointFeedBack);
  all.Add(&S::SetFaceMUColor, &S::GetFaceMUColor);
  all.Add(&S::SetFaceMVColor, &S::GetFaceMVColor);
  all.Add(&S::SetFaceMULineType, &S::GetFaceMULineType);
  all.Add(&S::SetFaceMVLineType, &S::GetFaceMVLineType);
  all.Add(&S::SetFaceMUThickness, &S::GetFaceMUThickness);
  all.Add(&S::SetFaceMVThickness, &S::GetFaceMVThickness);
  all.Add(&S::SetFurtiveDisplayCPMode, &S::GetFurtiveDisplayCPMode);
  all.Add(&S::SetFurtiveDisplayCPColor, &S::GetFurtiveDisplayCPColor);
  all.Add(&S::SetFurtiveDisplayCPLnType, &S::GetFurtiveDisplayCPLnType);
  all.Add(&S::SetFurtiveDisplayCPPtType, &S::GetFurtiveDisplayCPPtType);
  all.Add(&S::SetFurtiveDisplayIsoCurvesMode, &S::GetFurtiveDisplayIsoCurvesMode);
  all.Add(&S::SetFurtiveDisplayIsoCurvesColor, &S::GetFurtiveDisplayIsoCurvesColor);
  all.Add(&S::SetFurtiveDisplayIsoCurvesLnType, &S::GetFurtiveDisplayIsoCurvesLnType);
  all.Add(&S::SetFurtiveDisplayIsoCurvesNbU, &S::GetFurtiveDisplayIsoCurvesNbU);
  all.Add(&S::SetFurtiveDisplayIsoCurvesNbV, &S::GetFurtiveDisplayIsoCurvesNbV);
  all.Add(&S::SetFurtiveDisplayIsoCurvesUOrderMode, &S::GetFurtiveDisplayIsoCurvesUOrderMode);
  all.Add(&S::SetFurtiveDisplayIsoCurvesVOrderMode, &S::GetFurtiveDisplayIsoCurvesVOrderMode);
  all.Add(&S::SetFurtiveDisplaySegmentationMode, &S::GetFurtiveDisplaySegmentationMode);
  all.Add(&S::SetFurtiveDisplaySegmentationColor, &S::GetFurtiveDisplaySegmentationColor);
  all.Add(&S::SetFurtiveDisplaySegmentationLnType, &S::GetFurtiveDisplaySegmentationLnType);
  all.Add(&S::SetFurtiveDisplaySegmentationPtType, &S::GetFurtiveDisplaySegmentationPtType);
  all.Add(&S::SetActivatedColor, &S::GetActivatedColor);
  all.Add(&S::SetDeactivatedColor, &S::GetDeactivatedColor);
  all.Add(&S::SetMirrorFeedbackColor, &S::GetMirrorFeedbackColor);
  all.Add(&S::SetOutOfToleranceColor, &S::GetOutOfToleranceColor);
  all.Add(&S::SetWithinToleranceColor, &S::GetWithinToleranceColor);
  all.Add(&S::SetTranslatorsColor, &S::GetTranslatorsColor);
  all.Add(&S::SetTranslatorArrowType, &S::GetTranslatorArrowType);
  all.Add(&S::SetTranslatorCenterType, &S::GetTranslatorCenterType);
  all.Add(&S::SetDumbbellsFeedBack, &S::GetDumbbellsFeedBack);
  all.Add(&S::SetMinimumCornerValue, &S::GetMinimumCornerValue);
  all.Add(&S::SetG0Tolerance, &S::GetG0Tolerance);
  all.Add(&S::SetG1Tolerance, &S::GetG1Tolerance);
  all.Add(&S::SetG2Tolerance, &S::GetG2Tolerance);
  all.Add(&S::SetG3Tolerance, &S::GetG3Tolerance);
  all.Add(&S::SetAutoTargetSelectionTolerance, &S::GetAutoTargetSelectionTolerance);
  all.Add(&S::Set3DCurveBorderCPMode, &S::Get3DCurveBorderCPMode);
  all.Add(&S::Set3DTagsTransparentBackgroundMode, &S::Get3DTagsTransparentBackgroundMode);
  all.Add(&S::SetBezierManipulationMode, &S::GetBezierManipulationMode);
  all.Add(&S::SetCPDelayLawApplicationMode, &S::GetCPDelayLawApplicationMode);
  all.Add(&S::SetCPKeepInputElementSelectionMode, &S::GetCPKeepInputElementSelectionMode);
  all.Add(&S::SetCptSelectionMode, &S::GetCptSelectionMode);
  all.Add(&S::SetFilterSelectionMode, &S::GetFilterSelectionMode);
  all.Add(&S::SetCstDeviationInViewerMode, &S::GetCstDeviationInViewerMode);
  all.Add(&S::SetCstMeanSufaceSolverMode, &S::GetCstMeanSufaceSolverMode);
  all.Add(&S::SetDefaultActivityStatus, &S::GetDefaultActivityStatus);
  all.Add(&S::SetDisplayCPAsBezierMode, &S::GetDisplayCPAsBezierMode);
  all.Add(&S::SetDisplayFreeBordersMode, &S::GetDisplayFreeBordersMode);
  all.Add(&S::SetFastMirrorPlane, &S::GetFastMirrorPlane);
  all.Add(&S::SetKeepNurbsMode, &S::GetKeepNurbsMode);
  all.Add(&S::SetStretchMode, &S::GetStretchMode);
  all.Add(&S::SetNoMaterialWarningMode, &S::GetNoMaterialWarningMode);
  all.Add(&S::SetPCSInsertRunningCmdInPCS, &S::GetPCSInsertRunningCmdInPCS);
  all.Add(&S::SetPCSWarningAtCancel, &S::GetPCSWarningAtCancel);
  all.Add(&S::SetMouseCursorType, &S::GetMouseCursorType);
  all.Check();
}
