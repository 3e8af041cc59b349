/*
 * Lays out a save button and a list of directions, and reports both to the father through a single
 * callback. Each widget is registered with the notification that it stands for, which TellFather
 * passes on without knowing which widget was used. The panel stores no direction itself; the
 * father adds the lines and reads the selection.
 */
#include "VEXKySavedDirectionDialog.h"

#include "VEXCleaner.h"
#include "VEXDlgPushButton.h"
#include "VEXKyLightSourceNotifications.h"
#include "VEXMsgCatalog.h"

namespace {
constexpr const char* directionsCatalogue = "VEXKySavedDirectionDialog";
}

VEXKySavedDirectionDialog::VEXKySavedDirectionDialog(VEXDialog* parent, VEXCommand* father, const VEXString& name)
    : VEXClass(parent, name, 0x1240401), _add(new VEXKyAddSavedDirectionNotif),
      _select(new VEXKySetSavedDirectionNotif) {
  // The father, who hears the notifications, is given apart from the parent, in which the panel is
  // built.
  SetFather(father);
  SetButtonTitle(VEXDlgDiaOK, VEXMsgCatalog::BuildMessage(directionsCatalogue, "BOK"));
  auto* save = new VEXDlgPushButton(this, "SaveButton");
  save->SetGridConstraints(0, 0, 1, 1, 126);
  _lines = new VEXDlgCombo(this, "SaveCombo");
  _lines->SetGridConstraints(0, 1, 1, 1, 30);
  _lines->SetVisibleTextHeight(5);
  AddAnalyseNotificationCB(save, save->GetPushBActivateNotification(), &VEXKySavedDirectionDialog::TellFather, _add);
  AddAnalyseNotificationCB(_lines, _lines->GetComboSelectNotification(), &VEXKySavedDirectionDialog::TellFather,
                           _select);
}

VEXKySavedDirectionDialog::~VEXKySavedDirectionDialog() {
  // A notification may still be on its way when the panel goes, so both live until the transaction
  // ends.
  for (VEXNotification* notification : {_add, _select})
    VEXCleaner::DeleteOnTransactionEnd(notification);
}

void VEXKySavedDirectionDialog::AddLine(const VEXUnicodeString& text) { _lines->SetLine(text, -1, 64); }

void VEXKySavedDirectionDialog::TellFather(VEXCommand*, VEXNotification*, void* notification) {
  SendNotification(GetFather(), static_cast<VEXNotification*>(notification));
}

// Level 0 names this panel's own catalogue, and higher levels are handed to the base counted from
// its own 0: level 2 here is level 1 there.
const char* VEXKySavedDirectionDialog::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : directionsCatalogue;
}
