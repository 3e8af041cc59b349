/*
 * Builds the panel in which a point's position, step or attenuation is typed, and holds the values
 * behind it. The type given to the constructor decides which widgets exist; their changes run into
 * one callback, which updates the held values and tells the father, who reads them back through
 * GetData, GetSteps or GetAttenuation. ApplyMode turns the mode bits and the remembered checks
 * into two flags, and ManageDisplay draws from those. For another point SetData comes first,
 * because it forgets the reference; SetInitialPosition or the next Refresh then supplies a new
 * one.
 */
#include "VEXKyPointTranslatorDialog.h"

#include "VEXDlgCheckButton.h"
#include "VEXDlgFrame.h"
#include "VEXDlgPushButton.h"
#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr std::uint64_t PlainFrame = 0x80000;
constexpr int TextWidth = 9;

} // namespace

VEXKyPointTranslatorDialog::VEXKyPointTranslatorDialog(VEXDlgWindow* parent, VEXCommand* father, double step,
                                                       double parametricStep, double coordinateBound,
                                                       double attenuation, TypeOfParameter type, int mode,
                                                       const VEXString* catalogue)
    : VEXClass(parent, "PointTranslatorDialog", 0x1640400),
      _Catalog(catalogue ? *catalogue : VEXString("VEXKyPointTranslatorDialog")), _CoordinateBound(coordinateBound),
      _Step(step), _ParametricStep(parametricStep), _Attenuation(attenuation), _Type(type), _Mode(mode) {
  SetFather(father);
  SetButtonTitle(VEXDlgDiaOK,
                 VEXMsgCatalog::BuildMessage("VEXKyCurvatureDiagram", "FrameBig.FrameRight.FrameClose.ButtonOK.Title"));
  // CallBackClose passes this on as the dialog's OK notification, so closing the window reaches
  // the father as an OK.
  AddAnalyseNotificationCB(this, GetWindCloseNotification(), &VEXKyPointTranslatorDialog::CallBackClose);
  // Build comes first, since the later calls skip widgets that do not exist. ManagePanelOptions
  // shows widgets by type and ManageDisplay then narrows that by mode, so ApplyMode has to set the
  // flags before it. The position spinners stay unfilled until a reference is known.
  Build();
  ManagePanelOptions();
  ApplyMode(mode);
  ManageDisplay();
  SetVisibility(VEXDlgShow);
}

// Level 0 is this dialog's own catalogue; a higher level goes to the base class lowered by one, so
// level 1 here is level 0 there.
const char* VEXKyPointTranslatorDialog::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : _Catalog.ConvertToChar();
}

VEXUnicodeString VEXKyPointTranslatorDialog::GetMsg(const VEXString& key) const {
  return VEXMsgCatalog::BuildMessage(_Catalog, key);
}

// Widgets

void VEXKyPointTranslatorDialog::Build() {
  // Types 0 to 3 get a position and a step, types 5 and 6 only the step. What is not built here
  // stays null for the life of the dialog, which is why the display code tests its pointers.
  if (_Type == OnlyAttenuation)
    return BuildAttenuation();
  if (_Type <= ParameterOnSurface)
    BuildPosition();
  BuildStep();
}

// The spinner starts without a unit; UpdateUnits later gives one to those of position and step.
// The shared callback knows a widget only by comparing the sender with the member pointers, so the
// result has to be kept in a member.
VEXKyDlgSpinner* VEXKyPointTranslatorDialog::AddSpinner(VEXDialog* in, const char* name) {
  auto* spinner = new VEXKyDlgSpinner(in, name, 0, NoUnit);
  spinner->SetVisibleTextWidth(TextWidth);
  AddAnalyseNotificationCB(spinner, spinner->GetSpinnerModifyNotification(),
                           &VEXKyPointTranslatorDialog::CallBackParametersModif);
  return spinner;
}

VEXDlgPushButton* VEXKyPointTranslatorDialog::AddButton(VEXDialog* in, const char* name, int column) {
  auto* button = new VEXDlgPushButton(in, name);
  button->SetGridConstraints(0, column, 1, 1, 30);
  AddAnalyseNotificationCB(button, button->GetPushBActivateNotification(),
                           &VEXKyPointTranslatorDialog::CallBackParametersModif);
  return button;
}

void VEXKyPointTranslatorDialog::BuildPosition() {
  const auto addCheck = [this](VEXDialog* in, const char* name) {
    auto* check = new VEXDlgCheckButton(in, name);
    AddAnalyseNotificationCB(check, check->GetChkBModifyNotification(),
                             &VEXKyPointTranslatorDialog::CallBackParametersModif);
    return check;
  };
  _CheckRelativeMode = addCheck(this, "CheckRelativeMode");
  _FramePosition = new VEXDlgFrame(this, "FramePosition");
  _CheckLengthOnGeomMode = addCheck(_FramePosition, "CheckLengthOnGeomMode");
  // The absolute and the relative spinners have a frame each, so ManageDisplay can swap the two
  // sets by hiding one frame and showing the other.
  _FramePositionAbsolute = new VEXDlgFrame(_FramePosition, "FramePositionAbsolue", PlainFrame);
  _SpinnerX = AddSpinner(_FramePositionAbsolute, "SpinnerX");
  _SpinnerY = AddSpinner(_FramePositionAbsolute, "SpinnerY");
  _SpinnerZ = AddSpinner(_FramePositionAbsolute, "SpinnerZ");
  _FramePositionRelative = new VEXDlgFrame(_FramePosition, "FramePositionRelative", PlainFrame);
  _SpinnerRelativeU = AddSpinner(_FramePositionRelative, "SpinnerRelativeU");
  _SpinnerRelativeV = AddSpinner(_FramePositionRelative, "SpinnerRelativeV");
  _FrameReset = new VEXDlgFrame(_FramePositionRelative, "FrameReset1", VEXPlainGrid);
  _PushResetRelative = AddButton(_FrameReset, "PushResetRelative", 0);
}

void VEXKyPointTranslatorDialog::BuildStep() {
  _FrameMicro = new VEXDlgFrame(this, "FrameMicro");
  _SpinnerStep = AddSpinner(_FrameMicro, "SpinnerStep");
  _SpinnerStep->SetFormat("%3.5f");
}

void VEXKyPointTranslatorDialog::BuildAttenuation() {
  auto* frame = new VEXDlgFrame(this, "FrameAttenuation");
  _SpinnerAttenuation = AddSpinner(frame, "SpinnerAttenuation");
  _SpinnerAttenuation->SetFormat("%3.5f");
  // The lower bound is the part's small length, so repeated dividing cannot bring the attenuation
  // down to nothing. TakeAttenuation reads both bounds back from the spinner for its clamp, so
  // they are set in this place only.
  _SpinnerAttenuation->SetMinMaxStep(GetPartTolerance().GetSmallLength(), 1, 0.1);
  _SpinnerAttenuation->SetValue(_Attenuation);
  auto* buttons = new VEXDlgFrame(frame, "Frame2", VEXPlainGrid);
  _ButtonMultiply = AddButton(buttons, "ButtonMultiply", 0);
  _ButtonDivide = AddButton(buttons, "ButtonDivide", 1);
  // AddButton has already connected the single press. The repetitive notification runs the same
  // callback, so a button held down goes on changing the value by a factor of 10 until a bound is
  // reached.
  for (VEXDlgPushButton* button : {_ButtonMultiply, _ButtonDivide})
    AddAnalyseNotificationCB(button, button->GetPushBRepetitiveNotification(),
                             &VEXKyPointTranslatorDialog::CallBackParametersModif);
}

VEXTolerance VEXKyPointTranslatorDialog::GetPartTolerance() {
  const auto factory = GetCurrentGeoFactory();
  return factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance();
}

// What the owner gives and reads

void VEXKyPointTranslatorDialog::SetData(double step, double parametricStep, double coordinateBound, double attenuation,
                                         TypeOfParameter type, int mode) {
  _Step = step;
  _ParametricStep = parametricStep;
  _CoordinateBound = coordinateBound;
  _Attenuation = attenuation;
  _Type = type;
  // At 0, the next Refresh takes its position as the reference too, and UpdateUnits, reached
  // through SetMode, does not show the former point's values again. The remembered checks and the
  // maximum steps are kept.
  _InitialPositionSet = 0;
  _Action = NoDialogAction;
  _Value = _InitialValue = 0;
  _Body = nullptr;
  ManagePanelOptions();
  SetMode(mode);
}

// Bits 2 and 32 force a flag on; bits 1 and 16 only let the remembered check decide. With mode 17
// and only the relative check set, _RelativeMode is 1 and _LengthOnGeomMode 0; with mode 34 both
// are 1 whatever is checked; with mode 0 both are 0, yet _checks keeps its values for a later
// mode. No widget is touched here.
void VEXKyPointTranslatorDialog::ApplyMode(int mode) {
  _Mode = mode;
  _RelativeMode = mode & 2 || (mode & 1 && _checks.relative);
  _LengthOnGeomMode = mode & 32 || (mode & 16 && _checks.lengths);
}

void VEXKyPointTranslatorDialog::SetMode(int mode) {
  ApplyMode(mode);
  ManageDisplay();
}

void VEXKyPointTranslatorDialog::SetChecks(const Checks& checks) {
  _checks = checks;
  SetMode(_Mode);
}

void VEXKyPointTranslatorDialog::SetSteps(double step, double parametricStep) {
  _Step = step;
  _ParametricStep = parametricStep;
  ShowStep();
}

// Works on the kind of step now shown, so the mode has to be set before. If that is the length
// step, at 8, and its maximum becomes 5, the step drops to 5 and the parametric pair stays as it
// was.
void VEXKyPointTranslatorDialog::SetMaxSteps(double step, double parametricStep) {
  double& most = _ParametricStepShown ? _MaxParametricStep : _MaxStep;
  double& shown = _ParametricStepShown ? _ParametricStep : _Step;
  most = _ParametricStepShown ? parametricStep : step;
  if (std::abs(shown) > most)
    shown = most;
  ShowStep();
}

void VEXKyPointTranslatorDialog::SetDirections(const VEXMathDirection* first, const VEXMathDirection* second) {
  if (first)
    _Direction1 = *first;
  if (second)
    _Direction2 = *second;
}

void VEXKyPointTranslatorDialog::SetPLines(const VEXPLine* alongU, const VEXPLine* alongV) {
  _PLineU = const_cast<VEXPLine*>(alongU);
  _PLineV = const_cast<VEXPLine*>(alongV);
  // The lines only affect relative positions shown as lengths, so the held position is shown once
  // more. The ratios behind it are computed from the limits, hence the test of their status.
  if (_SurLimits.GetStatus() == 0)
    Refresh(_SurParam, _SurLimits);
}

void VEXKyPointTranslatorDialog::SetInitialPosition(double ratio) {
  // Set before Refresh, which would otherwise replace this reference by the current position.
  // While no body is held Refresh returns at once, and the reference waits for the first Refresh
  // that has one.
  _InitialPositionSet = 1;
  _InitialValue = ratio;
  Refresh(_Value, _Body);
}

void VEXKyPointTranslatorDialog::SetInitialPosition(const VEXCrvParam& param) {
  _InitialPositionSet = 1;
  _InitialCrvParam = param;
  Refresh(_CrvParam, _CrvLimits, _Curve);
}

void VEXKyPointTranslatorDialog::SetInitialPosition(const VEXMathPoint& point) {
  _InitialPositionSet = 1;
  _InitialPoint = point;
  Refresh(_Point);
}

void VEXKyPointTranslatorDialog::SetInitialPosition(const VEXSurParam& param) {
  _InitialPositionSet = 1;
  _InitialSurParam = param;
  Refresh(_SurParam, _SurLimits);
}

void VEXKyPointTranslatorDialog::GetData(VEXMathPoint& point, double& step) const {
  // For another type the arguments stay untouched, so the caller has to give them values
  // beforehand. There is no parametric step to read because ManageDisplay shows lengths for a
  // point in space in every mode.
  if (_Type != PointInSpace)
    return;
  point = _Point;
  step = _Step;
}

void VEXKyPointTranslatorDialog::GetData(double& ratio, double& step, double& parametricStep) const {
  if (_Type != RatioOnWire)
    return;
  ratio = _Value;
  GetSteps(step, parametricStep);
}

void VEXKyPointTranslatorDialog::GetData(VEXCrvParam& param, double& step, double& parametricStep) const {
  if (_Type != ParameterOnCurve)
    return;
  param = _CrvParam;
  GetSteps(step, parametricStep);
}

void VEXKyPointTranslatorDialog::GetData(VEXSurParam& param, double& step, double& parametricStep) const {
  if (_Type != ParameterOnSurface)
    return;
  param = _SurParam;
  GetSteps(step, parametricStep);
}

VEXBaseUnknown* VEXKyPointTranslatorDialog::SendCommandSpecificObject(const char* className, VEXNotification*) {
  if (!className || !_TransformationNotification.IsAKindOf(className))
    return nullptr;
  // The object is a member which TakePoint fills anew, so its content changes with the next typed
  // point. The count is raised for the reference handed to the caller.
  _TransformationNotification.AddRef();
  return &_TransformationNotification;
}
