#pragma once

#include <array>
#include <vector>

#include "VEXDlgCheckButton.h"
#include "VEXDlgTabContainer.h"
#include "VEXFrmDialog.h"
#include "VEXKyBaseDialogNotification.h"

/// The panel of the cutting planes: the frame of that analysis and, on tabs beside it, those of further analyses of the
/// sections. Buttons and a menu switch these on and off; the father is told and looks after the frames.
class VEXKyBaseDialog : public VEXClass<VEXKyBaseDialog, VEXFrmDialog> {
public:
  enum Analysis { Porcupine = 1, Connection = 2 };

  VEXKyBaseDialog(VEXDialog* parent, const VEXString& name, VEXDlgFrame* firstFrame, int offered);
  VEXKyBaseDialog(const VEXKyBaseDialog&) = delete;
  ~VEXKyBaseDialog() override;

  // Frames stay their analyses'. They are placed by the next UpdateDialogBox.
  HRESULT AddFrame(VEXDlgFrame*, int analysis);
  HRESULT RemoveFrame(VEXDlgFrame*);
  HRESULT GetFirstFrame(VEXDlgFrame*& frame) const { return frame = _firstFrame, S_OK; }
  HRESULT UpdateDialogBox(int selected); // an analysis; 0: the cutting planes; below: the last one

  HRESULT SetParameters(const unsigned char& porcupine, const unsigned char& connection); // 1: on; nobody is told
  VEXKyBaseDialogNotification* GetValueChangedNotif() const { return _valueChanged; }
  const char* GetResourceFilename(int level) const override;

  void AnalysisCtxMenuCB(VEXCommand* menu, VEXNotification*, void*); // fills a contextual menu
  void AnalysisOnAnalysisCB(VEXCommand* changed, VEXNotification*, void* analysis);

private:
  struct Further {
    VEXVar<VEXDlgFrame> frame;
    int analysis;
  };
  struct Switch {
    VEXDlgCheckButton* button = nullptr; // null: not offered
    bool isOn = false;
  };
  Switch& SwitchOf(int analysis) { return _switches[analysis - 1]; }
  void BuildSwitches(int offered);
  void PlaceOnTabs(int selected);
  VEXDlgTabPage* AddPage(const char* name, VEXDlgFrame* content);

  VEXKyBaseDialogNotification* _valueChanged;
  VEXVar<VEXDlgFrame> _firstFrame;
  std::vector<Further> _further;
  VEXDlgFrame* _switchFrame;
  VEXDlgTabContainer* _container = nullptr; // only beside further analyses
  std::array<Switch, 2> _switches;
};
