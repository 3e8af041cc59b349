/*
 * Keeps a list of windows in the order in which they appeared, and gives them their closing,
 * resizing and drawing. A new window goes to the end, and a hidden one that is shown again moves
 * there. Delayed destruction takes a window off the list at once, before the object itself goes.
 * The outer size is built from the inside: what the children or the hand ask for, then margins,
 * head and foot.
 */
#include "VEXDlgWindow.h"

#include <algorithm>

#include "VEXDlgLayout.h"
#include "VEXEventScope.h"
#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {
constexpr int Margin = 6;

std::vector<VEXDlgWindow*>& AllWindows() {
  // The list is never freed, so a window destroyed late, while the program exits, can still take
  // itself off it.
  static auto& windows = *new std::vector<VEXDlgWindow*>;
  return windows;
}
} // namespace

VEXDlgWindow::VEXDlgWindow(VEXDialog* parent, const VEXString& name, std::uint64_t style)
    : VEXClass(parent, name, style) {
  AllWindows().push_back(this);
}

VEXDlgWindow::~VEXDlgWindow() { std::erase(AllWindows(), this); }

void VEXDlgWindow::RequestDelayedDestruction() {
  std::erase(AllWindows(), this);
  VEXDialog::RequestDelayedDestruction();
}

/// One that belongs to another one is hidden together with that.
std::vector<VEXDlgWindow*> VEXDlgWindow::GetWindows() {
  std::vector<VEXDlgWindow*> shown;
  std::copy_if(AllWindows().begin(), AllWindows().end(), std::back_inserter(shown),
               [](const VEXDlgWindow* window) { return window->IsOnScreen(); });
  return shown;
}

void VEXDlgWindow::SetVisibility(unsigned long state) {
  // This is read before the base class changes the visibility; afterwards a window that appears
  // could not be told from one already shown.
  const bool appears = state == VEXDlgShow && GetVisibility() == VEXDlgHide;
  VEXDialog::SetVisibility(state);
  // The number erased is 0 once RequestDelayedDestruction has removed the window, which keeps it
  // from being listed again.
  if (appears && std::erase(AllWindows(), this)) // not one that ends
    AllWindows().push_back(this);
}

bool VEXDlgWindow::UserClose() {
  return UserAct([this] {
    SendNotification(this, GetWindCloseNotification());
    if (!IsEnding())
      SetVisibility(VEXDlgHide);
  });
}

bool VEXDlgWindow::UserResize(int width, int height) {
  if (!IsReachable() || width <= 0 || height <= 0)
    return false;
  const VEXEventScope act;
  _width = width;
  _height = height;
  Resize(width, height);
  SendNotification(this, GetWindSizeNotification());
  return true;
}

void VEXDlgWindow::GetSize(int& width, int& height) const {
  VEXDialog::GetSize(width, height);
  // A title of 20 characters needs 140, so the window is at least 152 wide with its margins.
  width = std::max({_width, width, VEXSvg::CharacterWidth * GetTitle().GetLength()}) + 2 * Margin;
  height = std::max(_height, height) + HeadHeight + GetFootHeight() + 2 * Margin;
}

void VEXDlgWindow::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetSize(width, height);
  out << "<rect width=\"" << width << "\" height=\"" << height << "\" rx=\"4\" fill=\"#f5f5f5\" stroke=\"#78909c\"/>\n"
      << "<path d=\"M0.5 " << HeadHeight << "V4a4 4 0 0 1 4-4H" << width - 4 << "a4 4 0 0 1 4 4V" << HeadHeight
      << "z\" fill=\"#37474f\"/>\n";
  VEXSvg::WriteText(out, 2 * Margin, 19, GetTitle().ConvertToChar(), "fill=\"white\" font-weight=\"bold\"");
  out << "<g transform=\"translate(" << Margin << ' ' << HeadHeight + Margin << ")\">\n";
  VEXDlgLayout(*this).WriteSvg(out, width - 2 * Margin, height - HeadHeight - GetFootHeight() - 2 * Margin);
  out << "</g>\n";
}
