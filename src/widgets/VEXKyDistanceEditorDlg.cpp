/*
 * Wraps one length spinner in a panel and passes each of its changes on to the father as a
 * notification of the panel's own, so the father need not know the spinner inside.
 */
#include "VEXKyDistanceEditorDlg.h"

#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyNotification.h"

VEXKyDistanceEditorDlg::VEXKyDistanceEditorDlg(VEXDialog* parent, const VEXString& name)
    : VEXClass(parent, name, 0x1640801), _spinner(new VEXKyDlgSpinner(this, "DistanceSpn", 0, LengthUnit)) {
  _spinner->SetGridConstraints(0, 0, 1, 1, 30);
  const auto factory = GetCurrentGeoFactory();
  // Without a current factory the default tolerance supplies the model size, which limits the
  // distance on both sides of zero.
  const double size = (factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance()).GetModelSize();
  _spinner->SetMinMaxStep(-size, size, 1);
  _spinner->SetVisibleTextWidth(6);
  _spinner->SetFormat("%5.4f");
  AddAnalyseNotificationCB(_spinner, _spinner->GetSpinnerModifyNotification(),
                           &VEXKyDistanceEditorDlg::SpinnerModifiedCB);
}

VEXNotification* VEXKyDistanceEditorDlg::GetModifiedNotification() { return Event<VEXKyNotification>(); }

void VEXKyDistanceEditorDlg::SpinnerModifiedCB(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), GetModifiedNotification());
}

// Level 0 names the resources of this class; a higher level goes to the base class less one, so
// level 1 is level 0 there.
const char* VEXKyDistanceEditorDlg::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : "VEXKyDistanceEditorDlg";
}
