#pragma once

#include "VEXDlgRadioButton.h"
#include "VEXFrmDialog.h"

class VEXKyLightSourceCommand;

/// The panel that says whether a light follows the view or stands in the model.
class VEXKyLightSourceDialog : public VEXClass<VEXKyLightSourceDialog, VEXFrmDialog> {
public:
  VEXKyLightSourceDialog(VEXDialog* parent, VEXKyLightSourceCommand* father, const VEXString& name);
  VEXKyLightSourceDialog(const VEXKyLightSourceDialog&) = delete;
  ~VEXKyLightSourceDialog() override;

  int GetMode() const { return _inModel->GetState() == VEXDlgCheck; } // 0 view, 1 model
  void SetMode(int mode);                                             // nobody is told
  VEXNotification* GetModeNotif() const { return _modified; }
  const char* GetResourceFilename(int level) const override;

private:
  void TellFather(VEXCommand*, VEXNotification*, void*) { SendNotification(GetFather(), _modified); }

  VEXDlgRadioButton *_inView, *_inModel;
  VEXNotification* _modified;
};
