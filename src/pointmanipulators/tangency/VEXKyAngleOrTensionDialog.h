#pragma once

#include "VEXDlgSpinner.h"
#include "VEXFrmDialog.h"

/// A small panel in which an angle or a tension is typed. Its father hears of each change, and of its closing.
class VEXKyAngleOrTensionDialog : public VEXClass<VEXKyAngleOrTensionDialog, VEXFrmDialog> {
public:
  /// Kind 0: 0 to 360 degrees, 1: -90 to 90, 2: a tension from 0 to 1, 3: -180 to 180. Null: the usual title.
  VEXKyAngleOrTensionDialog(double value, VEXDialog* parent, VEXCommand* father, int kind,
                            const VEXUnicodeString* title);
  VEXKyAngleOrTensionDialog(const VEXKyAngleOrTensionDialog&) = delete;
  ~VEXKyAngleOrTensionDialog() override;

  // In single precision, as the spinner has it.
  void GetValue(double&);
  void SetValue(double);

  void SpinnerCB(VEXCommand*, VEXNotification*, void*);
  void OKCB(VEXCommand*, VEXNotification*, void*); // sends it on, like the next one
  void CancelCB(VEXCommand* from, VEXNotification* closed, void* data) { OKCB(from, closed, data); }
  const char* GetResourceFilename(int level) const override;

private:
  VEXDlgSpinner* _Spinner;
  VEXDlgSpinnerModifyNotification* _SpinnerModifyNotification = new VEXDlgSpinnerModifyNotification;
};
