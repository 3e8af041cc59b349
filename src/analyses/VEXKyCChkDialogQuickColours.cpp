/*
 * Sets the colour of a row, directly or through a colour editor. EditColor opens the editor and
 * hands it the type of the row as callback data; OK and Apply store the choice and tell the
 * father, while OK, Cancel and closing the window dismiss it.
 */
#include "VEX2DPolygonRep.h"
#include "VEX2DViewer.h"
#include "VEXColorEditorPanel.h"
#include "VEXKyCChkDialogQuick.h"
#include "VEXPalette.h"

void VEXKyCChkDialogQuick::SetColor(int type, unsigned colour, int notify) {
  Row& row = RowOf(type);
  row.colour = colour;
  row.square->SetColor(VEXPalette::ByParts);
  // From the top byte down these are red, green, blue and opacity: 0x00FF00FF gives 0, 255, 0,
  // 255.
  row.square->SetColorRGBA(colour >> 24, colour >> 16 & 255, colour >> 8 & 255, colour & 255);
  row.viewer->Draw();
  if (notify == 1)
    TellParameters(nullptr, nullptr, nullptr);
}

void VEXKyCChkDialogQuick::EditColor(VEXCommand*, VEXNotification*, void* type) {
  // The three rows share one editor: while it is open, a click on another colour does nothing. One
  // that is already ending does not count.
  if (_panel && !_panel->IsEnding())
    return;
  auto* panel = new VEXColorEditorPanel(this, "Color_Chooser");
  _panel = panel;
  const unsigned colour = RowOf(VEXIntOfData(type)).colour;
  panel->SetSelectedColor(colour >> 24, colour >> 16 & 255, colour >> 8 & 255);
  panel->SetVisibility(VEXDlgShow);
  AddAnalyseNotificationCB(panel, panel->GetDiaOKNotification(), &VEXKyCChkDialogQuick::TakeColorAndClose, type);
  AddAnalyseNotificationCB(panel, panel->GetDiaAPPLYNotification(), &VEXKyCChkDialogQuick::TakeColor, type);
  AddAnalyseNotificationCB(panel, panel->GetDiaCANCELNotification(), &VEXKyCChkDialogQuick::CloseColor);
  AddAnalyseNotificationCB(panel, panel->GetWindCloseNotification(), &VEXKyCChkDialogQuick::CloseColor);
}

void VEXKyCChkDialogQuick::TakeColor(VEXCommand*, VEXNotification*, void* type) {
  int red, green, blue;
  _panel->GetSelectedColor(red, green, blue);
  // The editor gives no opacity, so 255 is put in. Red 255, green 128 and blue 0 become
  // 0xFF8000FF; the casts keep a high red out of the sign bit.
  SetColor(VEXIntOfData(type), unsigned(red) << 24 | unsigned(green) << 16 | unsigned(blue) << 8 | 255, 1);
}

void VEXKyCChkDialogQuick::TakeColorAndClose(VEXCommand* from, VEXNotification* notification, void* type) {
  TakeColor(from, notification, type);
  ClosePanel();
}

void VEXKyCChkDialogQuick::CloseColor(VEXCommand*, VEXNotification*, void*) { ClosePanel(); }

void VEXKyCChkDialogQuick::ClosePanel() {
  // Destruction is delayed because this runs inside callbacks of the editor itself.
  if (_panel)
    _panel->RequestDelayedDestruction();
  _panel = nullptr;
}
