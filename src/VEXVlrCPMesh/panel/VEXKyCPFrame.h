#pragma once

#include "VEXDlgCheckButton.h"
#include "VEXDlgCombo.h"
#include "VEXDlgSlider.h"
#include "VEXISpecObject.h"
#include "VEXKyCPDialogNotification.h"
#include "VEXKyCPParameters.h"
#include "VEXKyColorSlider.h"
#include "VEXKyDoubleClickPushButton.h"
#include "VEXKyEditor.h"
#include "VEXKyIconBox.h"
#include "VEXKyStatePushButton.h"
#include "VEXKyTransitionNotification.h"

/// The panel of the command that edits control points. What is chosen stands in the parameters before the father hears
/// of it. The panel keeps no value of its own; it only sees to what can be chosen together.
class VEXKyCPFrame : public VEXClass<VEXKyCPFrame, VEXDlgFrame> {
public:
  VEXKyCPFrame(VEXCommand* father, VEXDialog* parent, VEXKyCPParameters*); // it works without parameters, too
  VEXKyCPFrame(const VEXKyCPFrame&) = delete;

  /// With a plane symmetry is switched on, and the father hears of it; without one it is off, silently.
  HRESULT SetSymmetryPlane(const VEXISpecObject_var& plane);

  /// Meshes can be moved as one only when there are several and their lines are dragged along a common direction. When
  /// they can't be, the option is switched off. To be called whenever meshes come or go.
  void UpdateGlobalAvailability();
  void UncheckGlobal(); // silently; the parameter is the caller's

  VEXKyCPDialogNotification* GetDialogNotification() { return Event<VEXKyCPDialogNotification>(); }
  VEXKyTransitionNotification* GetTransitionNotification() { return Event<VEXKyTransitionNotification>(); }

  const char* GetResourceFilename(int level) const override;

private:
  /// The choice of a law, along the line under the hand or across it.
  struct Laws {
    int lawId, factorId;
    const char* iconPrefix;
    HRESULT (VEXKyCPParameters::*setFactor)(double);
    VEXKyIconBox* box = nullptr;
    VEXKyColorSlider* factor = nullptr; // only with additional laws
  };

  void BuildManipulationFrame(VEXDialog* parent);
  void BuildAdvancedFrame(VEXDialog* parent);
  VEXKyIconBox* AddChoice(VEXDialog* parent, const char* name, const VEXListValVEXString& icons, int id);
  void AddLaws(VEXDialog* parent, const char* name, const char* sliderName, int row, Laws&);
  void AddLinkButton(VEXDialog* parent);
  void AddHarmonizeCombo(VEXDialog* parent);
  void AddButton(VEXDialog* parent, const char* name, int column, int id);
  VEXDlgCheckButton* AddCheck(VEXDialog* parent, const char* name, int column, int id);
  VEXKyDoubleClickPushButton* AddDoubleClickButton(VEXDialog* parent, const char* name, int id);
  void Listen(VEXCommand* widget, const VEXNotificationKey&, int id);

  void ValueCB(VEXCommand*, VEXNotification*, void* id);
  void SymmetrySelectorCB(VEXCommand*, VEXNotification*, void*);
  void Store(int id, int value);
  int Read(int id) const; // 0 without parameters

  void ApplyRules(int id); // what a change of this parameter allows and rules out
  void SwitchOffBesides(int id, int otherId, VEXKyDoubleClickPushButton* other);
  void UpdateLaws();
  void ApplyFactor(Laws&);

  const VEXKyCPParameters_var _parameters;
  VEXKyIconBox *_support = nullptr, *_filter = nullptr;
  Laws _along{VEXKyCPDiffusionLawId, VEXKyCPDiffusionFactorId, "", &VEXKyCPParameters::SetFirstFactor};
  Laws _across{VEXKyCPCrossDiffusionLawId, VEXKyCPCrossFactorId, "Cross", &VEXKyCPParameters::SetSecondFactor};
  VEXKyStatePushButton* _linkButton = nullptr;
  VEXDlgCheckButton* _globalButton = nullptr;
  VEXKyDoubleClickPushButton *_symmetryButton = nullptr, *_harmonizeButton = nullptr;
  VEXKyEditor* _symmetryEditor = nullptr;
  VEXDlgCombo* _harmonizeCombo = nullptr;
  VEXDlgSlider* _smoothSlider = nullptr;
};
