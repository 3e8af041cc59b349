#include "VEXDlgWindow.h"

#include <algorithm>

#include "VEXEventScope.h"

namespace {
std::vector<VEXDlgWindow*>& AllWindows() {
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

std::vector<VEXDlgWindow*> VEXDlgWindow::GetWindows() {
  std::vector<VEXDlgWindow*> shown;
  std::copy_if(AllWindows().begin(), AllWindows().end(), std::back_inserter(shown),
               [](const VEXDlgWindow* window) { return window->GetVisibility() == VEXDlgShow; });
  return shown;
}

void VEXDlgWindow::SetVisibility(unsigned long state) {
  const bool appears = state == VEXDlgShow && GetVisibility() == VEXDlgHide;
  VEXDialog::SetVisibility(state);
  if (appears && std::erase(AllWindows(), this)) // not one that ends
    AllWindows().push_back(this);
}

bool VEXDlgWindow::UserClose() {
  if (!IsReachable())
    return false;
  const VEXEventScope act;
  SendNotification(this, GetWindCloseNotification());
  if (!IsEnding())
    SetVisibility(VEXDlgHide);
  return true;
}

bool VEXDlgWindow::UserResize(int width, int height) {
  if (!IsReachable() || width <= 0 || height <= 0)
    return false;
  const VEXEventScope act;
  _width = width;
  _height = height;
  SendNotification(this, GetWindSizeNotification());
  return true;
}
