/*
 * Builds the window of a diagram, with a row of option buttons above a grid of viewers, and turns
 * what a hand does there into notifications for the father. CommonTors lays out the frames,
 * AddOptions makes the buttons the style asks for, and Update gives each viewer frame the next row
 * of the grid. A changed button sends only its option's number; the state itself is read through
 * the getters, which take a missing button as off.
 */
#include "VEXKyDlgDiagramPanel.h"

#include "VEXDlgCheckButton.h"
#include "VEXDlgPushButton.h"
#include "VEXKyNextName.h"

namespace {

constexpr int Stretched = 30;

} // namespace

VEXKyDlgDiagramPanel::VEXKyDlgDiagramPanel(VEXDialog* parent, VEXCommand* father, unsigned char style,
                                           VEXUnicodeString title)
    : VEXClass(parent, VEXKyNextName<"ViewerPanel">(), 0x1004000) {
  SetFather(father);
  SetTitle(title);
  CommonTors(style);
}

void VEXKyDlgDiagramPanel::CommonTors(unsigned char style) {
  auto* all = new VEXDlgFrame(this, "gframe", 0x80000);
  Attach4Sides(all);
  if (!(style & WithoutOptions))
    _options = new VEXDlgFrame(all, "options", 1);
  _display = new VEXDlgFrame(all, "display", VEXPlainGrid);
  if (_options) {
    all->SetVerticalAttachment(0, 1, {_options, _display});
    all->SetHorizontalAttachment(0, 1, {_options});
    all->SetHorizontalAttachment(1, 1, {_display}); // below them, with all room to spare
    all->SetGridRowResizable(1);
    all->SetVerticalAttachment(1, 4, {_options, _display});
    all->SetHorizontalAttachment(3, 4, {_display});
    AddOptions(style);
  } else
    all->Attach4Sides(_display);
  // With KeptWhenClosed nothing listens for the closing, so the father hears nothing of it.
  if (!(style & KeptWhenClosed))
    AddAnalyseNotificationCB(this, GetWindCloseNotification(), &VEXKyDlgDiagramPanel::TheyKilledMe);
  AddAnalyseNotificationCB(this, GetWindSizeNotification(), &VEXKyDlgDiagramPanel::Reframe);
  SetVisibility(VEXDlgShow);
}

void VEXKyDlgDiagramPanel::AddOptions(unsigned char style) {
  int column = 0;
  const auto place = [&](VEXDlgControl* button) {
    button->SetGridConstraints(0, column, 1, 1, Stretched);
    _options->SetGridColumnResizable(column++);
  };
  const char* const names[] = {"X", "Y", "O", "L", "I"};
  for (int option = 0; option < Options; ++option) {
    // Style 9, which is 1 + 8, gives the buttons X and L. The other entries of _buttons stay null.
    if (!(style & 1 << option))
      continue;
    VEXDlgCheckButton* button = _buttons[option] = new VEXDlgCheckButton(_options, names[option], 0);
    place(button);
    // The option's number travels as callback data and reaches the father as the tag of the
    // notification.
    AddAnalyseNotificationCB(button, button->GetChkBModifyNotification(), &VEXKyDlgDiagramPanel::ScaleChanged,
                             VEXDataOfInt(option));
  }
  // This button comes after the chosen ones in any row of options, even if the style names no
  // option.
  auto* reframe = new VEXDlgPushButton(_options, "R", 0);
  place(reframe);
  AddAnalyseNotificationCB(reframe, reframe->GetPushBActivateNotification(), &VEXKyDlgDiagramPanel::Reframe);
  _options->SetGridRowResizable(0);
}

// Rows are handed out in the order of the calls, from 0, and none is given back.
void VEXKyDlgDiagramPanel::Update(VEXDlgFrame* viewer) {
  viewer->SetGridConstraints(_rows, 0, 1, 1, Stretched);
  _display->SetGridColumnResizable(0);
  _display->SetGridRowResizable(_rows++);
}

// Level 0 is this class; higher levels are asked of the base, one step down.
const char* VEXKyDlgDiagramPanel::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : "VEXKyDlgDiagramPanel";
}

// A button that was not wanted counts as off, so GetState then gives -2; a checked one gives -1.
bool VEXKyDlgDiagramPanel::IsOn(Option option) const {
  return _buttons[option] && _buttons[option]->GetState() == VEXDlgCheck;
}

void VEXKyDlgDiagramPanel::Exclude(Option other, Option by) {
  if (_buttons[other])
    _buttons[other]->SetSensitivity(IsOn(by) ? VEXDlgDisable : VEXDlgEnable);
}

// Reading the state also brings the greying of the other button up to date, so this must be called
// after a change for the two to exclude each other.
VEXKy2DViewerStyle::Log VEXKyDlgDiagramPanel::GetLState() {
  Exclude(InverseY, LogarithmicY);
  return GetState<VEXKy2DViewerStyle::Log>(LogarithmicY);
}

VEXKy2DViewerStyle::Inv VEXKyDlgDiagramPanel::GetIState() {
  Exclude(LogarithmicY, InverseY);
  return GetState<VEXKy2DViewerStyle::Inv>(InverseY);
}

void VEXKyDlgDiagramPanel::Reframe(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), Event<VEXKyReframeNotification>());
}

void VEXKyDlgDiagramPanel::ScaleChanged(VEXCommand*, VEXNotification*, void* option) {
  VEXKyScaleChangedNotification changed(VEXIntOfData(option));
  SendNotification(GetFather(), &changed);
}

void VEXKyDlgDiagramPanel::TheyKilledMe(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), Event<VEXKyVeskNotification>());
}
