#pragma once

#include "VEXDlgDialog.h"
#include "VEXISpecObject.h"
#include "VEXPHKUIFrameSelNotification.h"

class VEXKyDlgMultiSelector;

/// The panel of the command that edits control points, with a field for the elements to edit when it is asked for. It
/// only tells its father what happens.
class VEXKyCPDialog : public VEXClass<VEXKyCPDialog, VEXDlgDialog> {
public:
  VEXKyCPDialog(VEXDialog* window, VEXCommand* father, std::uint64_t style, unsigned char withSelector);
  VEXKyCPDialog(const VEXKyCPDialog&) = delete;

  // Without the field all of these answer E_FAIL or null.
  HRESULT GetFeatureList(VEXListValVEXISpecObject_var&) const;
  HRESULT SetFeatureList(const VEXListValVEXISpecObject_var&);
  HRESULT SetSelectorState(unsigned char selected); // the next pick is for the field
  HRESULT CloseSelectorDialog();                    // the list of its elements
  VEXNotification* GetMultiDialogOpenNotification();
  VEXNotification* GetMultiDialogCloseNotification();

  HRESULT GetSelectorDialogState(unsigned char& open) const {
    open = _isListOpen;
    return S_OK;
  }

  const char* GetResourceFilename(int level) const override;

private:
  void BuildSelectionFrame();
  void OKCB(VEXCommand*, VEXNotification*, void*);
  void CANCELCB(VEXCommand*, VEXNotification*, void*);
  void SelectorListDialogCB(VEXCommand*, VEXNotification*, void* what);

  VEXKyDlgMultiSelector* _selector = nullptr; // null without the field
  unsigned char _isListOpen = 0;
};
