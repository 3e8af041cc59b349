// The settings that announce their changes.

#include "VEXExtremeScaleServices.h"
#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyGlobalUserSettings.h"

namespace {

// Callers have to test the result for null; they then fall back to fixed values.
VEXGeoFactory_var CurrentFactory() { return VEXGeoFactory_var::Take(GetGeometricalFactory(nullptr)); }

// Without a factory the answer is false. The limit lies a little under 1, so a factor of 1 gives
// false and one of 0.01 gives true.
bool IsSmallScale() {
  const VEXGeoFactory_var factory = CurrentFactory();
  return factory && VEXExtremeScaleServices::GetScaleFactor(static_cast<VEXGeoFactory*>(factory)) < 0.9;
}

} // namespace

// The style is not completed here: a stored value with 0x8000000 but without 0x8 comes back just
// so.
unsigned VEXKyGlobalUserSettings::GetDashboardStyle() { return Read("DashboardStyle", InitialDashboardStyle); }
void VEXKyGlobalUserSettings::SetDashboardStyle(unsigned value, int now) {
  // Setting 0x8000000 forces 0x8 as well: 0x8000001 becomes 0x8000009, while 0x1 stays 0x1.
  // Clearing 0x8 alone therefore has no effect while the other bit is on.
  const unsigned style = value & 0x8000000 ? value | 0x8 : value; // that part comes with its frame
  // Change gets the key, the value, a notice paired with one bit, and now. No two settings here
  // share a bit, so a new one needs a bit that is still free.
  Change("DashboardStyle", style, {DashboardStyleModification, 0x1000000}, now);
}

// A nonzero stored number reads as 1, so callers may compare with 1. The setter does not reduce
// its value: 5 goes to Change as 5. The other getters that compare with 0 follow the same rule.
int VEXKyGlobalUserSettings::GetNewOpenBody() { return Read("NewOpenBody", 0) != 0; }
void VEXKyGlobalUserSettings::SetNewOpenBody(int value, int now) {
  Change("NewOpenBody", value, {NewOpenBodyModification, 0x4000000}, now);
}

int VEXKyGlobalUserSettings::GetTemporyAnalysis() { return Read("TemporyAnalysis", 0) != 0; }
void VEXKyGlobalUserSettings::SetTemporyAnalysis(int value, int now) {
  Change("TemporyAnalysis", value, {TemporyAnalysisModification, 0x8000000}, now);
}

// Unlike the flags, this gives the number as read, so values other than 0 and 1 get through.
HRESULT VEXKyGlobalUserSettings::GetAutoDetectSnapMode(int& value) {
  value = Read("AutoDetectionCornerSnap", 0);
  return S_OK;
}
HRESULT VEXKyGlobalUserSettings::SetAutoDetectSnapMode(int value, int now) {
  Change("AutoDetectionCornerSnap", value, {AutoDetectSnapModification, 0x100}, now);
  return S_OK;
}

int VEXKyGlobalUserSettings::GetControlPointShowMode() { return Read("DisplayControlPoint", 0) != 0; }
void VEXKyGlobalUserSettings::SetControlPointShowMode(int value, int now) {
  Change("DisplayControlPoint", value, {ControlPointShowModification, 0x8000}, now);
}

// The default is 1 here, but 0 for tension and curvature, so the displays don't all start alike.
int VEXKyGlobalUserSettings::GetContinuityShowMode() { return Read("DisplayContinuity", 1) != 0; }
void VEXKyGlobalUserSettings::SetContinuityShowMode(int value, int now) {
  Change("DisplayContinuity", value, {ContinuityShowModification, 0x20000}, now);
}

// The key says DisplayTangency where the method says tension. Getter and setter have to keep the
// same key, or a value set would not be read back.
int VEXKyGlobalUserSettings::GetTensionShowMode() { return Read("DisplayTangency", 0) != 0; }
void VEXKyGlobalUserSettings::SetTensionShowMode(int value, int now) {
  Change("DisplayTangency", value, {TensionShowModification, 0x10000}, now);
}

int VEXKyGlobalUserSettings::GetCouplingPointShowMode() { return Read("DisplayCouplingPoint", 1) != 0; }
void VEXKyGlobalUserSettings::SetCouplingPointShowMode(int value, int now) {
  Change("DisplayCouplingPoint", value, {CouplingPointShowModification, 0x80000}, now);
}

int VEXKyGlobalUserSettings::GetOrderShowMode() { return Read("DisplayOrder", 1) != 0; }
void VEXKyGlobalUserSettings::SetOrderShowMode(int value, int now) {
  Change("DisplayOrder", value, {OrderShowModification, 0x100000}, now);
}

int VEXKyGlobalUserSettings::GetCurvatureShowMode() { return Read("DisplayCurvature", 0) != 0; }
void VEXKyGlobalUserSettings::SetCurvatureShowMode(int value, int now) {
  Change("DisplayCurvature", value, {CurvatureShowModification(), 0x40000}, now);
}

// Bounded at reading, whatever was stored: 0 gives 1 and 25 gives 10.
int VEXKyGlobalUserSettings::GetAttenuateSpeed() { return std::clamp(Read("AttenuateSpeed", 1), 1, 10); }
// Does not apply the getter's bounds, so Change may receive a number that the getter will not
// return.
void VEXKyGlobalUserSettings::SetAttenuateSpeed(int value, int now) {
  Change("AttenuateSpeed", value, {AttenuateSpeedModification, 0x4000}, now);
}

float VEXKyGlobalUserSettings::GetAttenuateCoefficient() {
  // std::clamp deduces one type from its three arguments, so the suffixes matter: with 0.01 in
  // place of 0.01f this would not compile.
  return std::clamp(Read("AttenuateCoefficient", 0.2f), 0.01f, 1.0f);
}
void VEXKyGlobalUserSettings::SetAttenuateCoefficient(float value, int now) {
  Change("AttenuateCoefficient", value, {AttenuateCoefModification(), 0x400000}, now);
}

int VEXKyGlobalUserSettings::GetAutoDetectCoordShowMode() { return Read("AutoDetectionCoord", 0) != 0; }
void VEXKyGlobalUserSettings::SetAutoDetectCoordShowMode(int value, int now) {
  Change("AutoDetectionCoord", value, {AutoDetectCoordShowModification(), 0x40}, now);
}

int VEXKyGlobalUserSettings::GetAutoDetectSearchDressingMode() { return Read("AutoDetectionSearchDressing", 1) != 0; }
void VEXKyGlobalUserSettings::SetAutoDetectSearchDressingMode(int value, int now) {
  Change("AutoDetectionSearchDressing", value, {AutoDetectSearchDressingModification(), 0x80}, now);
}

// No digits at all is allowed: 0 stays 0, while -1 becomes 0 and 20 becomes 15.
int VEXKyGlobalUserSettings::GetDigitsNumber() { return std::clamp(Read("DisplayDigitsNumber", 2), 0, 15); }
void VEXKyGlobalUserSettings::SetDigitsNumber(int value, int now) {
  Change("DisplayDigitsNumber", value, {DigitsNumberModification(), 0x200000}, now);
}

// Returned whole as an unsigned number, not reduced to 0 or 1, so single bits of it survive.
unsigned VEXKyGlobalUserSettings::GetFreezeSnap() { return Read("FreezeSnap", 0u); }
void VEXKyGlobalUserSettings::SetFreezeSnap(unsigned value, int now) {
  Change("FreezeSnap", value, {FreezeSnapModification(), 0x2000000}, now);
}

// Neither bounded nor reduced to 0 or 1, so callers have to cope with other numbers. The same goes
// for GetManipMoveMode and GetUpdateOnMouseRelease.
int VEXKyGlobalUserSettings::GetManipLaunchSnapMode() { return Read("ManipLaunchSnapMode", 0); }
void VEXKyGlobalUserSettings::SetManipLaunchSnapMode(int value, int now) {
  Change("ManipLaunchSnapMode", value, {ManipLaunchSnapModification(), 0x40000000}, now);
}

int VEXKyGlobalUserSettings::GetManipMoveMode() { return Read("ManipMoveMode", 1); }
void VEXKyGlobalUserSettings::SetManipMoveMode(int value, int now) {
  Change("ManipMoveMode", value, {ManipMoveModeModification(), 0x20000000}, now);
}

// The step has two keys, with the defaults 0.01 at small scale and 10 otherwise. The scale is
// asked anew at each call, so the result can change with the current factory though nobody set a
// step.
float VEXKyGlobalUserSettings::GetManipStepValue() {
  return IsSmallScale() ? Read("ManipStepValueSmallScale", 0.01f) : Read("ManipStepValue", 10.0f);
}
// Writes only the key of the present scale: a step of 0.05 set at small scale leaves the normal
// step alone. The key must be chosen by the same test as in the getter; the notice is the same for
// both.
void VEXKyGlobalUserSettings::SetManipStepValue(float value, int now) {
  Change(IsSmallScale() ? "ManipStepValueSmallScale" : "ManipStepValue", value, {ManipStepModification(), 0x10000000},
         now);
}

// One key serves for both scales, unlike the step above. Zero and negative numbers are not held
// back here.
float VEXKyGlobalUserSettings::GetRotationStep() { return Read("RotationStep", 1.0f); }
void VEXKyGlobalUserSettings::SetRotationStep(float value, int now) {
  Change("RotationStep", value, {RotationStepModification(), 0x800000}, now);
}

// Brings the number into 2 to 26: 1 gives 2, 40 gives 26, and the default 16 passes unchanged.
int VEXKyGlobalUserSettings::GetMaxOrderValue() {
  constexpr int line = 2, highest = 26; // that the modeler has
  return std::clamp(Read("MaxOrder", 16), line, highest);
}
void VEXKyGlobalUserSettings::SetMaxOrderValue(int value, int now) {
  Change("MaxOrder", value, {MaxOrderModification(), 0x10}, now);
}

int VEXKyGlobalUserSettings::GetSingleSegmentMode() { return Read("SingleSegment", 1) != 0; }
void VEXKyGlobalUserSettings::SetSingleSegmentMode(int value, int now) {
  Change("SingleSegment", value, {SingleSegmentModification(), 0x20}, now);
}

// The factory supplies only the default, its resolution; without a factory that is 0.001.
float VEXKyGlobalUserSettings::GetToleranceContValue() {
  const VEXGeoFactory_var factory = CurrentFactory();
  // The literal 0.001 makes the conditional a double; the cast brings it back to the float that
  // the setter also uses.
  return Read("TolerConstraint", static_cast<float>(factory ? factory->GetToleranceObject().GetResolution() : 0.001));
}
void VEXKyGlobalUserSettings::SetToleranceContValue(float value, int now) {
  Change("TolerConstraint", value, {TolerConstraintModification(), 0x8}, now);
}

// The default is a tenth of the factory's scale factor: 0.01 gives 0.001, and 1 gives 0.1, the
// same as without a factory.
float VEXKyGlobalUserSettings::GetToleranceDevValue() {
  const VEXGeoFactory_var factory = CurrentFactory();
  return Read("ToleranceDeviation", static_cast<float>(factory ? 0.1f * factory->GetScaleFactor() : 0.1f));
}
void VEXKyGlobalUserSettings::SetToleranceDevValue(float value, int now) {
  Change("ToleranceDeviation", value, {ToleranceDeviationModification(), 0x4}, now);
}

int VEXKyGlobalUserSettings::GetToleranceImposeMode() { return Read("ToleranceImpose", 0) != 0; }
void VEXKyGlobalUserSettings::SetToleranceImposeMode(int value, int now) {
  Change("ToleranceImpose", value, {ToleranceImposeModification(), 0x2}, now);
}

int VEXKyGlobalUserSettings::GetUpdateOnMouseRelease() { return Read("UpdateOnMouseRelease", 0); }
void VEXKyGlobalUserSettings::SetUpdateOnMouseRelease(int value, int now) {
  Change("UpdateOnMouseRelease", value, {UpdateOnMouseReleaseModification(), 0x1000}, now);
}

// The same for other libraries.

HRESULT VEXKyGlobalUserSettings::GetDashboardComposition(unsigned& value) {
  // Goes through the getter above and not to Read, so that key and default stay in one place.
  value = GetDashboardStyle();
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetDashboardComposition(unsigned value, int now) {
  // 0x8 is added on this way too, so the composition read back can differ from the value given.
  SetDashboardStyle(value, now);
  return S_OK;
}

// The answer is in value, already reduced to 0 or 1; the result is S_OK in each case.
HRESULT VEXKyGlobalUserSettings::GetInNewBodyMode(int& value) {
  value = GetNewOpenBody();
  return S_OK;
}

// S_OK says only that the call was passed on, not that the setting changed.
HRESULT VEXKyGlobalUserSettings::SetInNewBodyMode(int value, int now) {
  SetNewOpenBody(value, now);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetTempAnalysisMode(int& value) {
  value = GetTemporyAnalysis();
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetTempAnalysisMode(int value, int now) {
  SetTemporyAnalysis(value, now);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetControlPointShowStatus(int& value) {
  value = GetControlPointShowMode();
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetControlPointShowStatus(int value, int now) {
  SetControlPointShowMode(value, now);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetContinuityShowStatus(int& value) {
  value = GetContinuityShowMode();
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetContinuityShowStatus(int value, int now) {
  SetContinuityShowMode(value, now);
  return S_OK;
}

// Reads the flag kept under DisplayTangency, so it agrees with GetTensionShowMode.
HRESULT VEXKyGlobalUserSettings::GetTensionShowStatus(int& value) {
  value = GetTensionShowMode();
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetTensionShowStatus(int value, int now) {
  SetTensionShowMode(value, now);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetCouplingPointShowStatus(int& value) {
  value = GetCouplingPointShowMode();
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetCouplingPointShowStatus(int value, int now) {
  SetCouplingPointShowMode(value, now);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetOrderShowStatus(int& value) {
  value = GetOrderShowMode();
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetOrderShowStatus(int value, int now) {
  SetOrderShowMode(value, now);
  return S_OK;
}

// The factor is the speed, an int from 1 to 10, and not the float of GetAttenuateCoefficient.
HRESULT VEXKyGlobalUserSettings::GetAttenuateFactor(int& value) {
  value = GetAttenuateSpeed();
  return S_OK;
}

// A number out of range gets S_OK as well; the bounds take effect when it is read.
HRESULT VEXKyGlobalUserSettings::SetAttenuateFactor(int value, int now) {
  SetAttenuateSpeed(value, now);
  return S_OK;
}
