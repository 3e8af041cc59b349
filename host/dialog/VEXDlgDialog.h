#pragma once

#include "VEXDlgWindow.h"

/// The buttons of a dialog, as bits of its style.
enum VEXDlgDiaButton { VEXDlgDiaOK = 0x400, VEXDlgDiaCancel = 0x800, VEXDlgDiaClose = 0x1000, VEXDlgDiaApply = 0x2000 };

/// A panel with buttons that only report: they neither hide nor end it. Born hidden.
class VEXDlgDialog : public VEXClass<VEXDlgDialog, VEXDlgWindow> {
public:
  VEXDlgDialog(VEXDialog* parent, const VEXString& name, std::uint64_t style = 0);

  // Answered with or without the button: they are sent on to other commands, too.
  VEXNotification* GetDiaOKNotification() { return Event<VEXDlgDiaOKNotification>(); }
  VEXNotification* GetDiaCANCELNotification() { return Event<VEXDlgDiaCANCELNotification>(); }
  VEXNotification* GetDiaCLOSENotification() { return Event<VEXDlgDiaCLOSENotification>(); }
  VEXNotification* GetDiaAPPLYNotification() { return Event<VEXDlgDiaAPPLYNotification>(); }

  virtual bool HasButton(VEXDlgDiaButton button) const { return (GetStyle() & button) != 0; }
  void SetButtonTitle(VEXDlgDiaButton button, const VEXUnicodeString& title) { _buttons[button].title = title; }
  VEXUnicodeString GetButtonTitle(VEXDlgDiaButton) const;
  void SetButtonSensitivity(VEXDlgDiaButton, unsigned long state);
  unsigned long GetButtonSensitivity(VEXDlgDiaButton) const;
  void SetDefaultButton(int) {}

  virtual bool UserPress(VEXDlgDiaButton);

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

protected:
  int GetFootHeight() const override;

private:
  struct Button {
    VEXUnicodeString title;
    bool sensitive = true;
  };
  int CountButtons() const;

  std::map<VEXDlgDiaButton, Button> _buttons; // what differs from the usual
};
