#pragma once

#include "VEXFrmDialog.h"
#include "VEXKyDlgSpinner.h"

/// A small panel in which a distance is typed. Its father hears of each change and ends it on Cancel.
class VEXKyDistanceEditorDlg : public VEXClass<VEXKyDistanceEditorDlg, VEXFrmDialog> {
public:
  VEXKyDistanceEditorDlg(VEXDialog* parent, const VEXString& name);
  VEXKyDistanceEditorDlg(const VEXKyDistanceEditorDlg&) = delete;

  double GetValue() { return _spinner->GetValue(); } // in millimetres
  void SetValue(double millimetres) { _spinner->SetValue(millimetres); }
  VEXNotification* GetModifiedNotification();

  const char* GetResourceFilename(int level) const override;

private:
  void SpinnerModifiedCB(VEXCommand*, VEXNotification*, void*);

  VEXKyDlgSpinner* _spinner;
};
