/*
 * Builds a panel with one spinner per coordinate and passes what happens in it on to the father.
 * Values enter through SetPosition and leave through GetPosition. A changed spinner sends the
 * father nothing but its own notification, so the father has to read the new position back itself.
 */
#include "VEXKyPTEditDialog.h"

#include "VEXDlgFrame.h"
#include "VEXDlgLabel.h"
#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyPT.h"

VEXKyPTEditDialog::VEXKyPTEditDialog(VEXDialog* parent, VEXKyPT* father)
    : VEXClass(parent, "QMPTEditDialogName", 0x1640400) {
  SetFather(father);
  double limit = VEXMathInfinite;
  // Step and limit have to be settled before AddCoordinate runs, since it gives both to the
  // spinner. Without a current factory the step stays 1 and the range is bounded by
  // VEXMathInfinite alone.
  if (const auto factory = GetCurrentGeoFactory()) {
    _step = factory->GetScaleFactor();
    limit = factory->GetToleranceObject().GetModelSize();
  }
  SetDefaultButton(0);
  auto* frame = new VEXDlgFrame(this, "PositionFrame", 1);
  _xSpinner = AddCoordinate(frame, 0, "XLabel", "XSpinner", limit);
  _ySpinner = AddCoordinate(frame, 1, "YLabel", "YSpinner", limit);
  _zSpinner = AddCoordinate(frame, 2, "ZLabel", "ZSpinner", limit);
  for (int column : {0, 1})
    frame->SetGridColumnResizable(column);
  // Closing the window counts as OK: both notifications end in CallBackClose, which sends the
  // father the OK one in either case.
  for (VEXNotification* closed : {GetDiaOKNotification(), GetWindCloseNotification()})
    AddAnalyseNotificationCB(this, closed, &VEXKyPTEditDialog::CallBackClose);
}

VEXKyDlgSpinner* VEXKyPTEditDialog::AddCoordinate(VEXDialog* frame, int row, const char* label, const char* name,
                                                  double limit) {
  (new VEXDlgLabel(frame, label))->SetGridConstraints(row, 0, 1, 1, VEXFillsCell);
  auto* spinner = new VEXKyDlgSpinner(frame, name, 0x40000, LengthUnit);
  spinner->SetGridConstraints(row, 1, 1, 1, VEXFillsCell);
  frame->SetGridRowResizable(row);
  spinner->SetMinMaxStep(-limit, limit, _step);
  spinner->SetVisibleTextWidth(7);
  AddAnalyseNotificationCB(spinner, spinner->GetSpinnerModifyNotification(), &VEXKyPTEditDialog::SpinnerModified);
  return spinner;
}

HRESULT VEXKyPTEditDialog::SetPosition(const VEXMathPoint& position) {
  _xSpinner->SetValue(position.x);
  _ySpinner->SetValue(position.y);
  _zSpinner->SetValue(position.z);
  return S_OK;
}

HRESULT VEXKyPTEditDialog::GetPosition(VEXMathPoint& position) {
  position = VEXMathPoint(_xSpinner->GetValue(), _ySpinner->GetValue(), _zSpinner->GetValue());
  return S_OK;
}

void VEXKyPTEditDialog::SpinnerModified(VEXCommand*, VEXNotification* modified, void*) {
  SendNotification(GetFather(), modified);
}

void VEXKyPTEditDialog::CallBackClose(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), GetDiaOKNotification());
}

const char* VEXKyPTEditDialog::GetResourceFilename(int level) const {
  // Level 0 is this dialog's own file; a higher level goes to the base class lowered by one, so 2
  // here is 1 there.
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : "VEXKyPTEditDialog";
}
