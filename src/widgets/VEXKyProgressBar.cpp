/*
 * Builds a dialog with a progress bar inside a frame and shows it before the constructor returns.
 * The caller then moves the bar on by one step for each call, and may give it another range and
 * step in between.
 */
#include "VEXKyProgressBar.h"

#include "VEXApplication.h"
#include "VEXDlgFrame.h"
#include "VEXDlgProgress.h"
#include "VEXFrmWindow.h"

VEXKyProgressBar::VEXKyProgressBar(VEXFrmWindow* parent, int width, int height, int minimum, int maximum, int step)
    : VEXFrmDialog(parent, "ProgressBarDialogName", 0x44C200) {
  SetDefaultOrientation(Vertical);
  SetTitle("");
  auto* frame = new VEXDlgFrame(this, "MainFrame", 0xC0000);
  _progress = new VEXDlgProgress(frame, "Progress");
  _progress->SetRectDimensions(0, 0, width, height);
  // The bar must exist by now, as this works on _progress.
  SetProgressRangeStep(minimum, maximum, step);
  const auto attach = [](VEXDialog* parent, VEXDialog* child) {
    parent->SetVerticalAttachment(0, 1, {child});
    parent->SetVerticalAttachment(1, 4, {child});
    parent->SetHorizontalAttachment(0, 1, {child});
  };
  attach(this, frame);
  attach(frame, _progress);
  SetVisibility(VEXDlgShow);
}

void VEXKyProgressBar::IncrementProgress() {
  // Without a main application the display isn't updated, but the bar still steps.
  if (VEXInteractiveApplication* application = VEXApplication::MainApplication())
    application->UpdateDisplay();
  _progress->StepIt();
}

void VEXKyProgressBar::SetProgressRangeStep(int minimum, int maximum, int step) {
  _progress->SetRange(minimum, maximum);
  _progress->SetStep(step);
}
