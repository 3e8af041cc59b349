#pragma once

#include "VEXBody.h"
#include "VEXFrmDialog.h"
#include "VEXKyDlgSpinner.h"
#include "VEXKyPointTranslatorNotifications.h"
#include "VEXVueNotification.h"

class VEXDlgCheckButton;
class VEXDlgFrame;
class VEXDlgPushButton;
class VEXTolerance;

/// What the panel of a point shows: its position, of one of four kinds, or nothing but a step or the attenuation.
enum TypeOfParameter {
  PointInSpace = 0,
  RatioOnWire = 1,
  ParameterOnCurve = 2,
  ParameterOnSurface = 3,
  OnlyAttenuation = 4,
  OnlyLengthStep = 5,
  OnlyParametricStep = 6
};

/// What was changed last in it. A step or the attenuation is no action.
enum TypeOfDialogAction {
  NoDialogAction = 0,
  PositionTyped = 1,
  RelativeModeOn = 2,
  RelativeModeOff = 3,
  ReferenceReset = 4,
  LengthOnGeometryOn = 5,
  LengthOnGeometryOff = 6
};

/// The panel in which the position of a point is read and typed, by itself or against a reference, and the steps of its
/// moves. It moves nothing: it changes its own copy and tells its father, who reads that.
///
/// Mode: 1 relative mode is offered, 2 always on; 4 the reference can be reset; 16 lengths along the geometry are
/// offered, 32 always on; 64 relative positions count along the first direction, 128 along two.
class VEXKyPointTranslatorDialog : public VEXClass<VEXKyPointTranslatorDialog, VEXFrmDialog> {
public:
  VEXKyPointTranslatorDialog(VEXDlgWindow* parent, VEXCommand* father, double step, double parametricStep,
                             double coordinateBound, double attenuation, TypeOfParameter, int mode,
                             const VEXString* catalogue = nullptr);
  VEXKyPointTranslatorDialog(const VEXKyPointTranslatorDialog&) = delete;

  /// What people have checked in it. It comes back when a point goes that forces or forbids it.
  struct Checks {
    bool relative = false, lengths = false;
  };
  const Checks& GetChecks() const { return _checks; }
  void SetChecks(const Checks&);

  /// For another point. What was not built for the first one stays away.
  void SetData(double step, double parametricStep, double coordinateBound, double attenuation, TypeOfParameter,
               int mode);
  void SetMode(int);
  void SetSteps(double step, double parametricStep);
  void SetMaxSteps(double step, double parametricStep);                 // only that of the step shown counts
  void SetDirections(const VEXMathDirection*, const VEXMathDirection*); // null: as before; on a surface in (u, v)
  void SetPLines(const VEXPLine* alongU, const VEXPLine* alongV);       // through the reference

  // Positions of another kind than the panel's are ignored. The first one is the reference, too.
  void SetInitialPosition(double);
  void SetInitialPosition(const VEXCrvParam&);
  void SetInitialPosition(const VEXMathPoint&);
  void SetInitialPosition(const VEXSurParam&);
  void Refresh(double& ratio, const VEXBody*);
  void Refresh(const VEXCrvParam&, const VEXCrvLimits&, const VEXCurve*);
  void Refresh(const VEXMathPoint&);
  void Refresh(const VEXSurParam&, const VEXSurLimits&);
  void GetData(VEXMathPoint&, double& step) const;
  void GetData(double& ratio, double& step, double& parametricStep) const;
  void GetData(VEXCrvParam&, double& step, double& parametricStep) const;
  void GetData(VEXSurParam&, double& step, double& parametricStep) const;

  void GetSteps(double& step, double& parametricStep) const { step = _Step, parametricStep = _ParametricStep; }
  double GetAttenuation() const { return _Attenuation; }
  int GetMode() const { return _Mode; }
  int IsRelativeMode() const { return _RelativeMode; }
  int HasLengthSteps() const { return _LengthOnGeomMode && !_ParametricStepShown; } // along the geometry
  TypeOfDialogAction GetAction() const { return _Action; }
  VEXKyNotification* GetParametersModifiedNotification() { return Event<VEXKyNotification>(); }
  VEXKyStepModifiedNotification* GetStepModifiedNotification() { return Event<VEXKyStepModifiedNotification>(); }

  void SetDatasFrameSensitivity(unsigned long);
  void UpdateUnits(TypeOfUnit);
  VEXUnicodeString GetMsg(const VEXString& key) const; // empty without the text

  /// Answers the VEXTransformationNotification of a point that was typed.
  VEXBaseUnknown* SendCommandSpecificObject(const char* className, VEXNotification*) override;
  const char* GetResourceFilename(int level) const override;

private:
  void Build();
  void BuildPosition();
  void BuildStep();
  void BuildAttenuation();
  VEXKyDlgSpinner* AddSpinner(VEXDialog* in, const char* name);
  VEXDlgPushButton* AddButton(VEXDialog* in, const char* name, int column);

  void ApplyMode(int);
  void ManagePanelOptions();
  void ManageHelps();
  void ManageDisplay();
  void ShowStep();
  void ShowPosition();
  void ShowOnSurface(VEXKyDlgSpinner*, const VEXPLine*, int isoType, double reference, double current, double value);

  void CallBackClose(VEXCommand*, VEXNotification*, void*);
  void CallBackParametersModif(VEXCommand* sender, VEXNotification*, void*);
  void SwitchRelativeMode();
  void SwitchLengths();
  void ResetReference();
  void TakeStep();
  void TakeAttenuation(double factor);
  // What was typed becomes the position. False when that is the same.
  bool TakePosition(const VEXCommand* typed);
  bool TakePoint(const VEXCommand* typed);
  bool TakeRatio(const VEXCommand* typed);
  bool TakeOnCurve(const VEXCommand* typed);
  bool TakeOnSurface(const VEXCommand* typed);
  bool TakeLengthOnSurface(bool alongU);

  static VEXTolerance GetPartTolerance();

  VEXString _Catalog;
  VEXDlgCheckButton *_CheckRelativeMode = nullptr, *_CheckLengthOnGeomMode = nullptr;
  VEXDlgFrame* _FrameReset = nullptr;
  VEXDlgPushButton* _PushResetRelative = nullptr;
  VEXDlgFrame *_FramePosition = nullptr, *_FramePositionRelative = nullptr, *_FramePositionAbsolute = nullptr,
              *_FrameMicro = nullptr;
  VEXKyDlgSpinner *_SpinnerRelativeU = nullptr, *_SpinnerRelativeV = nullptr, *_SpinnerX = nullptr,
                  *_SpinnerY = nullptr, *_SpinnerZ = nullptr, *_SpinnerStep = nullptr, *_SpinnerAttenuation = nullptr;
  VEXDlgPushButton *_ButtonMultiply = nullptr, *_ButtonDivide = nullptr;

  VEXMathPoint _Point, _InitialPoint;
  VEXCrvParam _CrvParam, _InitialCrvParam;
  VEXCrvLimits _CrvLimits;
  VEXCurve_var _Curve;
  double _Value = 0, _InitialValue = 0;
  VEXBody_var _Body;
  VEXSurParam _SurParam, _InitialSurParam;
  VEXSurLimits _SurLimits;
  VEXPLine_var _PLineU, _PLineV;
  double _CoordinateBound;
  VEXMathDirection _Direction1, _Direction2;
  double _Step, _ParametricStep, _MaxStep = 10000, _MaxParametricStep = 1, _Attenuation;
  TypeOfParameter _Type;
  Checks _checks;
  int _Mode, _RelativeMode = 0, _LengthOnGeomMode = 0, _InitialPositionSet = 0, _ParametricStepShown = 0;
  TypeOfDialogAction _Action = NoDialogAction;
  VEXTransformationNotification _TransformationNotification;
};
