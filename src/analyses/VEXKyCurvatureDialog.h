#pragma once

#include <map>

#include "VEXDlgCheckButton.h"
#include "VEXFrmDialog.h"
#include "VEXIPqxParm.h"
#include "VEXKyCurvatureParameters.h"

class VEXDlgCombo;
class VEXDlgFrame;
class VEXDlgPushButton;
class VEXDlgTabContainer;
class VEXDlgTabPage;
class VEXKyCurvatureAnalysis;
class VEXKyDlgColorFrame;
class VEXKyDlgFastSpinner;
class VEXKyDlgSpinner;
class VEXKyNotification;

/// The panel of the curvature analysis. It has parameters of its own, into which each change goes at once; the father
/// is told and reads them. The flags are those of VEXKyCurvatureAnalysis.
///
/// In the quick mode only what passes a limit is coloured, a greatest radius or a least curvature. The limits are
/// parameters of the document, given from outside.
class VEXKyCurvatureDialog : public VEXClass<VEXKyCurvatureDialog, VEXFrmDialog> {
public:
  VEXKyCurvatureDialog(VEXDialog* const parent, VEXCommand* father, std::uint64_t style, unsigned char withQuickMode);
  VEXKyCurvatureDialog(const VEXKyCurvatureDialog&) = delete;
  ~VEXKyCurvatureDialog() override;
  const char* GetResourceFilename(int level) const override;

  VEXNotification* GetOkNotification() const { return _ok; }
  VEXNotification* GetCancelNotification() const { return _cancel; }
  /// The notification's value is 0 after a change of what is analysed, 1 after one of how it is shown.
  VEXKyNotification* GetParametersModifiedNotification() const { return _modified; }

  const VEXKyCurvatureParameters* GetParameters() const { return &_parameters; }
  void SetParameters(VEXKyCurvatureParameters*);                                              // copied; nobody is told
  void SetFatherCurvatureAnalysis(VEXKyCurvatureAnalysis* analysis) { _analysis = analysis; } // hears of its end
  void SetType(int type); // 0 curvature, 1 radius, as if a hand had chosen it
  void Refresh();

  void InitialisePqxAttributes(VEXIPqxParm_var maxRadius, VEXIPqxParm_var minCurvature); // they take the limits
  HRESULT SetMaxRadiusPqx(const VEXIPqxParm_var&);                                       // where it is typed
  HRESULT SetMinCurvaturePqx(const VEXIPqxParm_var&);

private:
  // VEXKyCurvatureDialogBuilding.cpp
  void BuildDialog(bool withQuickMode);
  void BuildPrimaryFrame();
  void BuildFrameAdvanced(bool withQuickMode);
  void BuildQuickPage();
  void BuildFullPage();
  void BuildOldFrameAdvanced();
  void BuildAmplitude(VEXDialog* frame);
  void BuildDensity(VEXDialog* frame);
  VEXDlgCheckButton* AddOption(VEXDialog* frame, const char* name, unsigned flag, int row = -1, int column = 0,
                               int columns = 1, int justification = 2);
  void SetDialogAttributes();
  void AddNotificationsForDlgControlModif();

  // What hands do
  void Actions(VEXCommand* changed, VEXNotification*, void*);
  void TypeChosen();
  void OptionChanged(unsigned flag, bool isOn);
  void OkCB(VEXCommand*, VEXNotification*, void*);
  void CancelCB(VEXCommand*, VEXNotification*, void*);
  void OptionCB(VEXCommand*, VEXNotification*, void*); // more or less of the panel
  void Tell(int value);

  bool Has(unsigned flag) const { return _parameters.GetFlag(flag) != 0; }
  void Put(unsigned flag, bool isOn) { isOn ? _parameters.SetFlag(flag) : _parameters.UnSetFlag(flag); }
  VEXDlgCheckButton* OptionOf(unsigned flag) const; // null: not in this layout
  void SetOption(unsigned flag, bool isOn);         // button and parameter; nobody is told
  void Enable(unsigned flag, bool isPossible);
  void ShowPlaneOptions();
  void ShowAmplitude();

  // VEXKyCurvatureDialogQuickMode.cpp
  bool IsQuickPageSelected() const;
  void ShowQuickMode();
  void LimitExtremes();
  void QuickAnalysisOptionsChanged(VEXCommand* changed, VEXNotification*, void*);
  void QuickAnalysisParametersModified(const char* event, void* publisher, VEXNotification*, void*, int);
  void ManageQuickAnalysisValues(int type);
  VEXDlgFrame* MakeField(const VEXIPqxParm_var&, VEXDlgFrame* frame, const char* name, VEXDlgFrame* former);

  VEXKyCurvatureAnalysis* _analysis = nullptr;
  VEXKyCurvatureParameters _parameters;
  VEXNotification *_ok, *_cancel;
  VEXKyNotification* _modified;
  bool _isOldLayout;
  double _scale = 1;

  VEXDlgCombo* _type = nullptr;
  VEXDlgPushButton* _diagram = nullptr;
  VEXDlgFrame* _advanced = nullptr;
  std::map<unsigned, VEXDlgCheckButton*> _options; // by flag
  VEXKyDlgFastSpinner *_amplitude = nullptr, *_density = nullptr;
  VEXDlgFrame *_amplitudeFrame = nullptr, *_densityFrame = nullptr;
  // Not in the old layout
  VEXDlgFrame* _toleranceFrame = nullptr;
  VEXKyDlgSpinner* _tolerance = nullptr;
  VEXDlgTabContainer* _tabs = nullptr;
  VEXDlgTabPage *_fullPage = nullptr, *_quickPage = nullptr;
  // Only with the quick mode
  VEXKyDlgColorFrame* _quickColour = nullptr;
  VEXDlgFrame *_curvatureFrame = nullptr, *_radiusFrame = nullptr;           // one of them is shown
  VEXDlgFrame *_curvatureFieldFrame = nullptr, *_radiusFieldFrame = nullptr; // in these
  VEXDlgFrame *_curvatureField = nullptr, *_radiusField = nullptr;
  VEXIPqxParm_var _maxRadius, _minCurvature;
};
