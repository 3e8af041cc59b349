// The settings that announce their changes, and their events.

#include "VEXExtremeScaleServices.h"
#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyGlobalUserSettings.h"

namespace {

using UserSettings = VEXKyGlobalUserSettings;
// Turns a quoted word into the address of a function that yields an event name. The word is a
// template argument, so it must be a compile-time literal, and each distinct word gets its own
// function. The constant holds the function, not the name: the name is had by calling it, as the
// methods ending in Modification do with AttenuateCoef.event() and the like.
template <VEXKyWord word> constexpr auto Own = &VEXKyOwnEvent<UserSettings, word>;
// Binds to the event variable itself, not to the text it points at. What has to be known at
// compile time is therefore just which variable is meant, so the constexpr settings below can
// refer to static members such as UserSettings::OrderShowModification without needing their value.
// The template parameter is a reference for this reason; taking the pointer by value would require
// the value here.
template <const char* const& event> constexpr auto Shared = &VEXKySharedEvent<event>;
constexpr auto Flag = &VEXKyAsFlag;
// The bounds are auto so that one template serves whole and fractional settings alike. Keep both
// bounds in the type of the setting's initial value, as the uses below do: Between<1, 10> beside
// the int 1, Between<0.01f, 1.0f> beside the float 0.2f.
template <auto lowest, auto highest> constexpr auto Between = &VEXKyBetween<lowest, highest>;
// The order of a curve is its degree plus one, so 2 is degree 1, a straight line, and 26 is degree
// 25. These are the two bounds given to MaxOrder.
constexpr int Line = 2, HighestOrder = 26; // that the modeler has

// The fields run key, initial value, event, bit, form. The initial value also fixes the setting's
// type by deduction: 0 gives an int, 0.1f a float, 0u an unsigned, so dropping a suffix changes
// more than the number. Each bit is a single power of two, which lets several be joined in one
// mask without overlap; a new setting needs a bit that no other one has.
constexpr VEXKySetting ToleranceImpose{"ToleranceImpose", 0, Own<"ToleranceImpose">, 0x2, Flag};
// 0.1f is the value for scale 1. GetToleranceDevValue multiplies it by the scale factor of the
// current factory before offering it as a fallback.
constexpr VEXKySetting ToleranceDeviation{"ToleranceDeviation", 0.1f, Own<"ToleranceDeviation">, 0x4};
// 0.001f matters to GetToleranceContValue when there is no current factory; with one, the
// factory's resolution takes its place.
constexpr VEXKySetting TolerConstraint{"TolerConstraint", 0.001f, Own<"TolerConstraint">, 0x8};
constexpr VEXKySetting MaxOrder{"MaxOrder", 16, Own<"MaxOrder">, 0x10, Between<Line, HighestOrder>};
constexpr VEXKySetting SingleSegment{"SingleSegment", 1, Own<"SingleSegment">, 0x20, Flag};
// Key and event word are separate names: "AutoDetectionCoord" identifies the setting, while
// "AutoDetectCoordShow" names its event. Neither is derived from the constant's own name, so
// renaming the constant must leave both strings as they are.
constexpr VEXKySetting AutoDetectCoordShow{"AutoDetectionCoord", 0, Own<"AutoDetectCoordShow">, 0x40, Flag};
constexpr VEXKySetting AutoDetectSearchDressing{"AutoDetectionSearchDressing", 1, Own<"AutoDetectSearchDressing">, 0x80,
                                                Flag};
// Has no form, unlike the two settings above, so VEXKyAsFlag plays no part here and the mode isn't
// declared as a plain on or off. Its event is the shared one that AutoDetectCornerSnapModify
// announces.
constexpr VEXKySetting AutoDetectSnap{"AutoDetectionCornerSnap", 0, Shared<UserSettings::AutoDetectSnapModification>,
                                      0x100};
constexpr VEXKySetting UpdateOnMouseRelease{"UpdateOnMouseRelease", 0, Own<"UpdateOnMouseRelease">, 0x1000};
// The range starts at 1, so 0 lies outside it and can't be used to mean "off".
constexpr VEXKySetting AttenuateSpeed{"AttenuateSpeed", 1, Shared<UserSettings::AttenuateSpeedModification>, 0x4000,
                                      Between<1, 10>};
constexpr VEXKySetting ControlPointShow{"DisplayControlPoint", 0, Shared<UserSettings::ControlPointShowModification>,
                                        0x8000, Flag};
constexpr VEXKySetting TensionShow{"DisplayTangency", 0, Shared<UserSettings::TensionShowModification>, 0x10000, Flag};
constexpr VEXKySetting ContinuityShow{"DisplayContinuity", 1, Shared<UserSettings::ContinuityShowModification>, 0x20000,
                                      Flag};
// Among the Show settings for control points, tension, continuity, coupling points and order, this
// is the one with an event of its own. Its name is therefore reached through the function
// CurvatureShowModification(), whereas the others have a static member to read.
constexpr VEXKySetting CurvatureShow{"DisplayCurvature", 0, Own<"CurvatureShow">, 0x40000, Flag};
constexpr VEXKySetting CouplingPointShow{"DisplayCouplingPoint", 1, Shared<UserSettings::CouplingPointShowModification>,
                                         0x80000, Flag};
constexpr VEXKySetting OrderShow{"DisplayOrder", 1, Shared<UserSettings::OrderShowModification>, 0x100000, Flag};
constexpr VEXKySetting DigitsNumber{"DisplayDigitsNumber", 2, Own<"DigitsNumber">, 0x200000, Between<0, 15>};
// The lower bound is above zero, so a coefficient of 0 is out of range. Floating-point template
// arguments like these need C++20.
constexpr VEXKySetting AttenuateCoef{"AttenuateCoefficient", 0.2f, Own<"AttenuateCoef">, 0x400000,
                                     Between<0.01f, 1.0f>};
constexpr VEXKySetting RotationStep{"RotationStep", 1.0f, Own<"RotationStep">, 0x800000};
// The u suffix makes this an unsigned setting, to match GetFreezeSnap and SetFreezeSnap.
constexpr VEXKySetting FreezeSnap{"FreezeSnap", 0u, Own<"FreezeSnap">, 0x2000000};
constexpr VEXKySetting NewOpenBody{"NewOpenBody", 0, Shared<UserSettings::NewOpenBodyModification>, 0x4000000, Flag};
constexpr VEXKySetting TemporyAnalysis{"TemporyAnalysis", 0, Shared<UserSettings::TemporyAnalysisModification>,
                                       0x8000000, Flag};
constexpr VEXKySetting ManipStep{"ManipStepValue", 10.0f, Own<"ManipStep">, 0x10000000};
// Has a key and an initial value of its own but borrows event and bit from ManipStep, so whoever
// listens for the step hears of a change to either one. This is the one place where a bit is meant
// to occur twice. ManipStep must be declared first, since its members are read here.
constexpr VEXKySetting ManipStepOfSmallScale{"ManipStepValueSmallScale", 0.01f, ManipStep.event, ManipStep.bit};
constexpr VEXKySetting ManipMoveMode{"ManipMoveMode", 1, Own<"ManipMoveMode">, 0x20000000};
constexpr VEXKySetting ManipLaunchSnap{"ManipLaunchSnapMode", 0, Own<"ManipLaunchSnap">, 0x40000000};
// One constant for both lock methods, so that reading and setting the lock can't drift apart to
// different keys.
constexpr const char* Geometry = "Geometry"; // has a lock only

// Decides which of the two manipulation steps applies. It asks for the current factory on each
// call and keeps nothing, so the answer can change between two calls when the current factory
// does.
bool IsSmallScale() {
  const VEXGeoFactory_var factory = GetCurrentGeoFactory();
  // The test for a factory comes first and short-circuits, so without one the answer is false and
  // the scale is never asked for. The limit lies below 1 with some room: a factor of 1.0, or
  // 0.9999 after rounding, counts as normal, while 0.01 counts as small.
  return factory && VEXExtremeScaleServices::GetScaleFactor(static_cast<VEXGeoFactory*>(factory)) < 0.9;
}

} // namespace

unsigned VEXKyGlobalUserSettings::GetDashboardStyle() { return Get<DashboardStyle>(); }
// Adds bit 0x8 whenever bit 0x8000000 is present: 0x8000001 is stored as 0x8000009, while 0x3
// stays 0x3. Clearing 0x8 alone has no effect as long as 0x8000000 is set. The reverse isn't
// enforced, so taking 0x8000000 away leaves 0x8 as the caller passed it. GetDashboardStyle applies
// no such rule; it relies on this step having been done on the way in.
void VEXKyGlobalUserSettings::SetDashboardStyle(unsigned value, int now) {
  Set<DashboardStyle>(value & 0x8000000 ? value | 0x8 : value, now); // that part comes with its frame
}
int VEXKyGlobalUserSettings::GetNewOpenBody() { return Get<NewOpenBody>(); }
// Works on the same setting as SetInNewBodyMode further down, so a value set through one is seen
// through the other. The difference is that this one drops the HRESULT of Set.
void VEXKyGlobalUserSettings::SetNewOpenBody(int value, int now) { Set<NewOpenBody>(value, now); }
int VEXKyGlobalUserSettings::GetTemporyAnalysis() { return Get<TemporyAnalysis>(); }
void VEXKyGlobalUserSettings::SetTemporyAnalysis(int value, int now) { Set<TemporyAnalysis>(value, now); }
// Answer fills the reference and gives back a status, where Get returns the value itself. This
// setting is offered in the status form only.
HRESULT VEXKyGlobalUserSettings::GetAutoDetectSnapMode(int& value) { return Answer<AutoDetectSnap>(value); }
HRESULT VEXKyGlobalUserSettings::SetAutoDetectSnapMode(int value, int now) { return Set<AutoDetectSnap>(value, now); }
int VEXKyGlobalUserSettings::GetControlPointShowMode() { return Get<ControlPointShow>(); }
void VEXKyGlobalUserSettings::SetControlPointShowMode(int value, int now) { Set<ControlPointShow>(value, now); }
int VEXKyGlobalUserSettings::GetContinuityShowMode() { return Get<ContinuityShow>(); }
void VEXKyGlobalUserSettings::SetContinuityShowMode(int value, int now) { Set<ContinuityShow>(value, now); }
int VEXKyGlobalUserSettings::GetTensionShowMode() { return Get<TensionShow>(); }
void VEXKyGlobalUserSettings::SetTensionShowMode(int value, int now) { Set<TensionShow>(value, now); }
int VEXKyGlobalUserSettings::GetCouplingPointShowMode() { return Get<CouplingPointShow>(); }
void VEXKyGlobalUserSettings::SetCouplingPointShowMode(int value, int now) { Set<CouplingPointShow>(value, now); }
int VEXKyGlobalUserSettings::GetOrderShowMode() { return Get<OrderShow>(); }
void VEXKyGlobalUserSettings::SetOrderShowMode(int value, int now) { Set<OrderShow>(value, now); }
int VEXKyGlobalUserSettings::GetCurvatureShowMode() { return Get<CurvatureShow>(); }
void VEXKyGlobalUserSettings::SetCurvatureShowMode(int value, int now) { Set<CurvatureShow>(value, now); }
int VEXKyGlobalUserSettings::GetAttenuateSpeed() { return Get<AttenuateSpeed>(); }
void VEXKyGlobalUserSettings::SetAttenuateSpeed(int value, int now) { Set<AttenuateSpeed>(value, now); }
float VEXKyGlobalUserSettings::GetAttenuateCoefficient() { return Get<AttenuateCoef>(); }
void VEXKyGlobalUserSettings::SetAttenuateCoefficient(float value, int now) { Set<AttenuateCoef>(value, now); }
int VEXKyGlobalUserSettings::GetAutoDetectCoordShowMode() { return Get<AutoDetectCoordShow>(); }
void VEXKyGlobalUserSettings::SetAutoDetectCoordShowMode(int value, int now) { Set<AutoDetectCoordShow>(value, now); }
int VEXKyGlobalUserSettings::GetAutoDetectSearchDressingMode() { return Get<AutoDetectSearchDressing>(); }
void VEXKyGlobalUserSettings::SetAutoDetectSearchDressingMode(int value, int now) {
  Set<AutoDetectSearchDressing>(value, now);
}
int VEXKyGlobalUserSettings::GetDigitsNumber() { return Get<DigitsNumber>(); }
void VEXKyGlobalUserSettings::SetDigitsNumber(int value, int now) { Set<DigitsNumber>(value, now); }
unsigned VEXKyGlobalUserSettings::GetFreezeSnap() { return Get<FreezeSnap>(); }
void VEXKyGlobalUserSettings::SetFreezeSnap(unsigned value, int now) { Set<FreezeSnap>(value, now); }
int VEXKyGlobalUserSettings::GetManipLaunchSnapMode() { return Get<ManipLaunchSnap>(); }
void VEXKyGlobalUserSettings::SetManipLaunchSnapMode(int value, int now) { Set<ManipLaunchSnap>(value, now); }
int VEXKyGlobalUserSettings::GetManipMoveMode() { return Get<ManipMoveMode>(); }
void VEXKyGlobalUserSettings::SetManipMoveMode(int value, int now) { Set<ManipMoveMode>(value, now); }
// The same call can yield either of two independent values, by default 10.0 at normal scale and
// 0.01 at small scale. Callers that hold on to the result should ask again after the current
// factory has changed.
float VEXKyGlobalUserSettings::GetManipStepValue() {
  return IsSmallScale() ? Get<ManipStepOfSmallScale>() : Get<ManipStep>();
}
// Chooses by the same test as GetManipStepValue, so a value set is read back as long as the scale
// class stays the same. Setting the step in a small-scale document leaves the normal step alone,
// and the other way round.
void VEXKyGlobalUserSettings::SetManipStepValue(float value, int now) {
  IsSmallScale() ? Set<ManipStepOfSmallScale>(value, now) : Set<ManipStep>(value, now);
}
float VEXKyGlobalUserSettings::GetRotationStep() { return Get<RotationStep>(); }
void VEXKyGlobalUserSettings::SetRotationStep(float value, int now) { Set<RotationStep>(value, now); }
int VEXKyGlobalUserSettings::GetMaxOrderValue() { return Get<MaxOrder>(); }
void VEXKyGlobalUserSettings::SetMaxOrderValue(int value, int now) { Set<MaxOrder>(value, now); }
int VEXKyGlobalUserSettings::GetSingleSegmentMode() { return Get<SingleSegment>(); }
void VEXKyGlobalUserSettings::SetSingleSegmentMode(int value, int now) { Set<SingleSegment>(value, now); }
// The argument to Get is the fallback for when nothing has been set. With a factory it is the
// resolution of its tolerance object, so the default follows the model; without one it is the
// fixed 0.001f. The null test must guard the call through factory. The cast to float gives both
// arms the type of the setting.
float VEXKyGlobalUserSettings::GetToleranceContValue() {
  constexpr float initial = TolerConstraint.initial;
  const VEXGeoFactory_var factory = GetCurrentGeoFactory();
  return Get<TolerConstraint>(factory ? static_cast<float>(factory->GetToleranceObject().GetResolution()) : initial);
}
void VEXKyGlobalUserSettings::SetToleranceContValue(float value, int now) { Set<TolerConstraint>(value, now); }
// Here the fallback is the initial value scaled to the model: with a scale factor of 0.01 it
// becomes 0.1 * 0.01 = 0.001, with a factor of 1 it stays 0.1. A value the user has set is not
// scaled, neither here nor in SetToleranceDevValue.
float VEXKyGlobalUserSettings::GetToleranceDevValue() {
  constexpr float initial = ToleranceDeviation.initial;
  const VEXGeoFactory_var factory = GetCurrentGeoFactory();
  return Get<ToleranceDeviation>(factory ? static_cast<float>(initial * factory->GetScaleFactor()) : initial);
}
void VEXKyGlobalUserSettings::SetToleranceDevValue(float value, int now) { Set<ToleranceDeviation>(value, now); }
int VEXKyGlobalUserSettings::GetToleranceImposeMode() { return Get<ToleranceImpose>(); }
void VEXKyGlobalUserSettings::SetToleranceImposeMode(int value, int now) { Set<ToleranceImpose>(value, now); }
int VEXKyGlobalUserSettings::GetUpdateOnMouseRelease() { return Get<UpdateOnMouseRelease>(); }
void VEXKyGlobalUserSettings::SetUpdateOnMouseRelease(int value, int now) { Set<UpdateOnMouseRelease>(value, now); }

// The same for other libraries.

HRESULT VEXKyGlobalUserSettings::GetDashboardComposition(unsigned& value) { return Answer<DashboardStyle>(value); }
// Goes through SetDashboardStyle instead of calling Set directly, so that the rule linking bits
// 0x8000000 and 0x8 holds for this entry as well. SetDashboardStyle returns nothing, hence the
// constant S_OK.
HRESULT VEXKyGlobalUserSettings::SetDashboardComposition(unsigned value, int now) {
  return SetDashboardStyle(value, now), S_OK;
}
HRESULT VEXKyGlobalUserSettings::GetInNewBodyMode(int& value) { return Answer<NewOpenBody>(value); }
// Unlike SetNewOpenBody, passes the status of Set on to the caller.
HRESULT VEXKyGlobalUserSettings::SetInNewBodyMode(int value, int now) { return Set<NewOpenBody>(value, now); }
HRESULT VEXKyGlobalUserSettings::GetTempAnalysisMode(int& value) { return Answer<TemporyAnalysis>(value); }
HRESULT VEXKyGlobalUserSettings::SetTempAnalysisMode(int value, int now) { return Set<TemporyAnalysis>(value, now); }
HRESULT VEXKyGlobalUserSettings::GetControlPointShowStatus(int& value) { return Answer<ControlPointShow>(value); }
HRESULT VEXKyGlobalUserSettings::SetControlPointShowStatus(int value, int now) {
  return Set<ControlPointShow>(value, now);
}
HRESULT VEXKyGlobalUserSettings::GetContinuityShowStatus(int& value) { return Answer<ContinuityShow>(value); }
HRESULT VEXKyGlobalUserSettings::SetContinuityShowStatus(int value, int now) { return Set<ContinuityShow>(value, now); }
HRESULT VEXKyGlobalUserSettings::GetTensionShowStatus(int& value) { return Answer<TensionShow>(value); }
HRESULT VEXKyGlobalUserSettings::SetTensionShowStatus(int value, int now) { return Set<TensionShow>(value, now); }
HRESULT VEXKyGlobalUserSettings::GetCouplingPointShowStatus(int& value) { return Answer<CouplingPointShow>(value); }
HRESULT VEXKyGlobalUserSettings::SetCouplingPointShowStatus(int value, int now) {
  return Set<CouplingPointShow>(value, now);
}
HRESULT VEXKyGlobalUserSettings::GetOrderShowStatus(int& value) { return Answer<OrderShow>(value); }
HRESULT VEXKyGlobalUserSettings::SetOrderShowStatus(int value, int now) { return Set<OrderShow>(value, now); }
// The factor meant here is AttenuateSpeed, the int with the range 1 to 10, and not the float that
// GetAttenuateCoefficient returns.
HRESULT VEXKyGlobalUserSettings::GetAttenuateFactor(int& value) { return Answer<AttenuateSpeed>(value); }
HRESULT VEXKyGlobalUserSettings::SetAttenuateFactor(int value, int now) { return Set<AttenuateSpeed>(value, now); }

// Administrator locks

int VEXKyGlobalUserSettings::GetLockGeometry() { return GetLock(Geometry); }
int VEXKyGlobalUserSettings::SetLockGeometry(int on) { return SetLock(Geometry, on); }
// A lock is looked up by the key of the setting it belongs to. Taking it from MaxOrder.key keeps
// lock and value under one name, so a changed key moves both together.
int VEXKyGlobalUserSettings::GetLockMaxOrder() { return GetLock(MaxOrder.key); }
int VEXKyGlobalUserSettings::SetLockMaxOrder(int on) { return SetLock(MaxOrder.key, on); }
int VEXKyGlobalUserSettings::GetLockSingleSegment() { return GetLock(SingleSegment.key); }
int VEXKyGlobalUserSettings::SetLockSingleSegment(int on) { return SetLock(SingleSegment.key, on); }
int VEXKyGlobalUserSettings::GetLockToleranceCont() { return GetLock(TolerConstraint.key); }
int VEXKyGlobalUserSettings::SetLockToleranceCont(int on) { return SetLock(TolerConstraint.key, on); }
int VEXKyGlobalUserSettings::GetLockToleranceDev() { return GetLock(ToleranceDeviation.key); }
int VEXKyGlobalUserSettings::SetLockToleranceDev(int on) { return SetLock(ToleranceDeviation.key, on); }
int VEXKyGlobalUserSettings::GetLockToleranceImpose() { return GetLock(ToleranceImpose.key); }
// The setting half of GetLockToleranceImpose, in spite of its different name: both use
// ToleranceImpose.key.
int VEXKyGlobalUserSettings::VEXKySetGlobalUserSettinLockToleranceImpose(int on) {
  return SetLock(ToleranceImpose.key, on);
}

// Events

const char* VEXKyGlobalUserSettings::AttenuateCoefModification() { return AttenuateCoef.event(); }
// Sends the event without touching the stored value. It takes the name from the same function the
// setting carries, so a listener registered under AttenuateCoefModification() is reached by it.
// The pairs below follow the same pattern.
void VEXKyGlobalUserSettings::AttenuateCoefModify() { Announce(AttenuateCoefModification()); }
const char* VEXKyGlobalUserSettings::AutoDetectControlPointSnapModification() {
  // Takes the name straight from Own instead of from a setting's event member, so the word is
  // spelled here and nowhere else in the pair. The edge and segment snaps below do likewise.
  return Own<"AutoDetectControlPointSnap">();
}
void VEXKyGlobalUserSettings::AutoDetectControlPointSnapModify() { Announce(AutoDetectControlPointSnapModification()); }
const char* VEXKyGlobalUserSettings::AutoDetectCoordShowModification() { return AutoDetectCoordShow.event(); }
void VEXKyGlobalUserSettings::AutoDetectCoordShowModify() { Announce(AutoDetectCoordShowModification()); }
const char* VEXKyGlobalUserSettings::AutoDetectEdgeSnapModification() { return Own<"AutoDetectEdgeSnap">(); }
void VEXKyGlobalUserSettings::AutoDetectEdgeSnapModify() { Announce(AutoDetectEdgeSnapModification()); }
const char* VEXKyGlobalUserSettings::AutoDetectSearchDressingModification() { return AutoDetectSearchDressing.event(); }
void VEXKyGlobalUserSettings::AutoDetectSearchDressingModify() { Announce(AutoDetectSearchDressingModification()); }
const char* VEXKyGlobalUserSettings::AutoDetectSegmentSnapModification() { return Own<"AutoDetectSegmentSnap">(); }
void VEXKyGlobalUserSettings::AutoDetectSegmentSnapModify() { Announce(AutoDetectSegmentSnapModification()); }
const char* VEXKyGlobalUserSettings::CurvatureShowModification() { return CurvatureShow.event(); }
void VEXKyGlobalUserSettings::CurvatureShowModify() { Announce(CurvatureShowModification()); }
const char* VEXKyGlobalUserSettings::DigitsNumberModification() { return DigitsNumber.event(); }
void VEXKyGlobalUserSettings::DigitsNumberModify() { Announce(DigitsNumberModification()); }
const char* VEXKyGlobalUserSettings::FreezeSnapModification() { return FreezeSnap.event(); }
void VEXKyGlobalUserSettings::FreezeSnapModify() { Announce(FreezeSnapModification()); }
const char* VEXKyGlobalUserSettings::ManipLaunchSnapModification() { return ManipLaunchSnap.event(); }
// Belongs with ManipLaunchSnapModification, although the two names don't match as in the other
// pairs.
void VEXKyGlobalUserSettings::ManipSnapModeModify() { Announce(ManipLaunchSnapModification()); }
const char* VEXKyGlobalUserSettings::ManipMoveModeModification() { return ManipMoveMode.event(); }
void VEXKyGlobalUserSettings::ManipMoveModeModify() { Announce(ManipMoveModeModification()); }
// Stands for both steps, since ManipStepOfSmallScale uses this event too. A listener can't tell
// from the name which one changed and should call GetManipStepValue.
const char* VEXKyGlobalUserSettings::ManipStepModification() { return ManipStep.event(); }
void VEXKyGlobalUserSettings::ManipStepModify() { Announce(ManipStepModification()); }
const char* VEXKyGlobalUserSettings::MaxOrderModification() { return MaxOrder.event(); }
void VEXKyGlobalUserSettings::MaxOrderModify() { Announce(MaxOrderModification()); }
const char* VEXKyGlobalUserSettings::RotationStepModification() { return RotationStep.event(); }
void VEXKyGlobalUserSettings::RotationStepModify() { Announce(RotationStepModification()); }
const char* VEXKyGlobalUserSettings::SingleSegmentModification() { return SingleSegment.event(); }
void VEXKyGlobalUserSettings::SingleSegmentModify() { Announce(SingleSegmentModification()); }
const char* VEXKyGlobalUserSettings::TolerConstraintModification() { return TolerConstraint.event(); }
void VEXKyGlobalUserSettings::TolerConstraintModify() { Announce(TolerConstraintModification()); }
const char* VEXKyGlobalUserSettings::ToleranceDeviationModification() { return ToleranceDeviation.event(); }
void VEXKyGlobalUserSettings::ToleranceDeviationModify() { Announce(ToleranceDeviationModification()); }
const char* VEXKyGlobalUserSettings::ToleranceImposeModification() { return ToleranceImpose.event(); }
void VEXKyGlobalUserSettings::ToleranceImposeModify() { Announce(ToleranceImposeModification()); }
const char* VEXKyGlobalUserSettings::UpdateOnMouseReleaseModification() { return UpdateOnMouseRelease.event(); }
void VEXKyGlobalUserSettings::UpdateOnMouseReleaseModify() { Announce(UpdateOnMouseReleaseModification()); }
// From here on the event names are static data members and not functions, so they are passed
// without a call. They are the same variables that the settings above name through Shared.
void VEXKyGlobalUserSettings::AttenuateSpeedModify() { Announce(AttenuateSpeedModification); }
// Announces the event of AutoDetectSnap, whose key also speaks of the corner snap.
void VEXKyGlobalUserSettings::AutoDetectCornerSnapModify() { Announce(AutoDetectSnapModification); }
void VEXKyGlobalUserSettings::ContinuityShowModify() { Announce(ContinuityShowModification); }
void VEXKyGlobalUserSettings::ControlPointShowModify() { Announce(ControlPointShowModification); }
void VEXKyGlobalUserSettings::CouplingPointShowModify() { Announce(CouplingPointShowModification); }
void VEXKyGlobalUserSettings::DashboardStyleModify() { Announce(DashboardStyleModification); }
void VEXKyGlobalUserSettings::KeepOriginalModify() { Announce(KeepOriginalModification); }
void VEXKyGlobalUserSettings::NewOpenBodyModify() { Announce(NewOpenBodyModification); }
void VEXKyGlobalUserSettings::OrderShowModify() { Announce(OrderShowModification); }
void VEXKyGlobalUserSettings::TemporyAnalysisModify() { Announce(TemporyAnalysisModification); }
void VEXKyGlobalUserSettings::TensionShowModify() { Announce(TensionShowModification); }
