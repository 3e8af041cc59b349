/*
 * Builds a panel with a label and a spinner, and passes what happens in it to the father. The kind
 * picks the wording and the range once, in the constructor; after that the spinner alone holds the
 * value. A change of the spinner goes through SpinnerCB, and the closing of the window through
 * OKCB.
 */
#include "VEXKyAngleOrTensionDialog.h"

#include "VEXCleaner.h"
#include "VEXDlgLabel.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr const char* catalogue = "VEXKyAngleOrTensionDialog";
constexpr int tensionKind = 2;
// Indexed by kind. The steps make 1 degree for the angles, as 180 / 180 for kind 1, and 0.001 for
// the tension, which the three decimals of the format can show.
constexpr struct {
  float minimum, maximum;
  int steps;
} ranges[] = {{0, 360, 360}, {-90, 90, 180}, {0, 1, 1000}, {-180, 180, 360}};

VEXUnicodeString Text(const char* key) { return VEXMsgCatalog::BuildMessage(catalogue, key); }

} // namespace

VEXKyAngleOrTensionDialog::VEXKyAngleOrTensionDialog(double value, VEXDialog* parent, VEXCommand* father, int kind,
                                                     const VEXUnicodeString* title)
    : VEXClass(parent, "ValueAcquisition", 0x244000) {
  SetFather(father);
  const bool isTension = kind == tensionKind;
  SetTitle(title ? *title : Text(isTension ? "Title2.Title" : "Title1.Title"));
  auto* label = new VEXDlgLabel(this, "Label");
  label->SetTitle(Text(isTension ? "Label2Title" : "Label1Title"));
  label->SetLongHelp(Text(isTension ? "Label2LongHelp" : "Label1LongHelp"));

  _Spinner = new VEXDlgSpinner(this, "Spinner", 0x40000);
  _Spinner->SetFormat("%7.3f");
  _Spinner->SetVisibleTextWidth(7);
  // Another kind leaves the spinner with the range it was made with.
  if (kind >= 0 && kind < static_cast<int>(std::size(ranges)))
    _Spinner->SetRange(ranges[kind].minimum, ranges[kind].maximum, ranges[kind].steps, 0);
  // Set after the range and before the callbacks are added, so filling the panel does not reach
  // the father.
  SetValue(value);
  AddAnalyseNotificationCB(_Spinner, _Spinner->GetSpinnerModifyNotification(), &VEXKyAngleOrTensionDialog::SpinnerCB);
  AddAnalyseNotificationCB(this, GetWindCloseNotification(), &VEXKyAngleOrTensionDialog::OKCB);
}

VEXKyAngleOrTensionDialog::~VEXKyAngleOrTensionDialog() {
  // Deleted late, as a notification just sent may still be on its way when the panel goes.
  VEXCleaner::DeleteOnTransactionEnd(_SpinnerModifyNotification);
}

void VEXKyAngleOrTensionDialog::GetValue(double& value) { value = _Spinner->GetCurrentValue(); }

void VEXKyAngleOrTensionDialog::SetValue(double value) { _Spinner->SetCurrentValue(static_cast<float>(value), 0); }

/// A whole turn is none. The spinner tells of that itself, and the father with it.
void VEXKyAngleOrTensionDialog::SpinnerCB(VEXCommand*, VEXNotification*, void*) {
  // The exact comparison holds, since 360 has an exact single precision value. The 1 makes the
  // spinner notify again, and that second call, now with 0, takes the other branch.
  if (_Spinner->GetCurrentValue() == 360)
    _Spinner->SetCurrentValue(0, 1);
  else
    SendNotification(GetFather(), _SpinnerModifyNotification);
}

void VEXKyAngleOrTensionDialog::OKCB(VEXCommand*, VEXNotification* closed, void*) {
  SendNotification(GetFather(), closed);
}

const char* VEXKyAngleOrTensionDialog::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : catalogue;
}
