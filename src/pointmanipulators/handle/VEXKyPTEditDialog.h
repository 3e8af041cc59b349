#pragma once

#include "VEXFrmDialog.h"
#include "VEXKyDlgSpinner.h"
#include "VEXMathPoint.h"

class VEXKyPT;

/// A small panel in which the coordinates of a point are typed. Its father hears of each change, and of OK when it is
/// closed.
class VEXKyPTEditDialog : public VEXClass<VEXKyPTEditDialog, VEXFrmDialog> {
public:
  VEXKyPTEditDialog(VEXDialog* parent, VEXKyPT* father);
  VEXKyPTEditDialog(const VEXKyPTEditDialog&) = delete;

  HRESULT SetPosition(const VEXMathPoint&);
  HRESULT GetPosition(VEXMathPoint&);

  void CallBackClose(VEXCommand*, VEXNotification*, void*);
  const char* GetResourceFilename(int level) const override;

private:
  VEXKyDlgSpinner* AddCoordinate(VEXDialog* frame, int row, const char* label, const char* spinner, double limit);
  void SpinnerModified(VEXCommand*, VEXNotification*, void*);

  double _step = 1;
  VEXKyDlgSpinner *_xSpinner, *_ySpinner, *_zSpinner;
};
