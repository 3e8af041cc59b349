#include "VEXDlgDialog.h"

#include <algorithm>

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {
constexpr int ButtonWidth = 84, ButtonHeight = 24, Gap = 8;

struct Usual {
  VEXDlgDiaButton button;
  const char* title;
};
constexpr Usual AllButtons[] = {
    {VEXDlgDiaOK, "OK"}, {VEXDlgDiaApply, "Apply"}, {VEXDlgDiaCancel, "Cancel"}, {VEXDlgDiaClose, "Close"}};
} // namespace

VEXDlgDialog::VEXDlgDialog(VEXDialog* parent, const VEXString& name, std::uint64_t style)
    : VEXClass(parent, name, style) {
  VEXDlgWindow::SetVisibility(VEXDlgHide);
}

VEXUnicodeString VEXDlgDialog::GetButtonTitle(VEXDlgDiaButton button) const {
  if (const auto changed = _buttons.find(button); changed != _buttons.end() && !changed->second.title.IsEmpty())
    return changed->second.title;
  for (const Usual& usual : AllButtons)
    if (usual.button == button)
      return usual.title;
  return {};
}

void VEXDlgDialog::SetButtonSensitivity(VEXDlgDiaButton button, unsigned long state) {
  if (state == VEXDlgEnable || state == VEXDlgDisable)
    _buttons[button].sensitive = state == VEXDlgEnable;
}

unsigned long VEXDlgDialog::GetButtonSensitivity(VEXDlgDiaButton button) const {
  const auto changed = _buttons.find(button);
  return changed == _buttons.end() || changed->second.sensitive ? VEXDlgEnable : VEXDlgDisable;
}

bool VEXDlgDialog::UserPress(VEXDlgDiaButton button) {
  if (!HasButton(button) || GetButtonSensitivity(button) != VEXDlgEnable)
    return false;
  return UserAct([this, button] {
    SendNotification(this, button == VEXDlgDiaOK       ? GetDiaOKNotification()
                           : button == VEXDlgDiaCancel ? GetDiaCANCELNotification()
                           : button == VEXDlgDiaClose  ? GetDiaCLOSENotification()
                                                       : GetDiaAPPLYNotification());
  });
}

int VEXDlgDialog::CountButtons() const {
  return static_cast<int>(std::count_if(std::begin(AllButtons), std::end(AllButtons),
                                        [this](const Usual& usual) { return HasButton(usual.button); }));
}

int VEXDlgDialog::GetFootHeight() const { return CountButtons() ? ButtonHeight + Gap : 0; }

void VEXDlgDialog::GetSize(int& width, int& height) const {
  VEXDlgWindow::GetSize(width, height);
  width = std::max(width, CountButtons() * (ButtonWidth + Gap) + Gap);
}

void VEXDlgDialog::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  VEXDlgWindow::WriteSvg(out);
  int width = 0, height = 0;
  GetSize(width, height);
  int x = width - CountButtons() * (ButtonWidth + Gap);
  for (const Usual& usual : AllButtons) {
    if (!HasButton(usual.button))
      continue;
    out << "<g opacity=\"" << (GetButtonSensitivity(usual.button) == VEXDlgEnable ? 1 : 0.4) << "\">\n";
    VEXSvg::WriteBox(out, x, height - ButtonHeight - Gap, ButtonWidth, ButtonHeight, "fill=\"white\" rx=\"3\"");
    VEXSvg::WriteText(out, x + ButtonWidth / 2.0, height - Gap - 8, GetButtonTitle(usual.button).ConvertToChar(),
                      "text-anchor=\"middle\"");
    out << "</g>\n";
    x += ButtonWidth + Gap;
  }
}
