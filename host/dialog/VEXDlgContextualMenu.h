#pragma once

#include "VEXDialog.h"

class VEXDlgMenuItem;

/// A menu that opens where the mouse is; its father is the opener. It is open while it is filled and while an item
/// acts. One menu may serve every opening.
class VEXDlgContextualMenu : public VEXClass<VEXDlgContextualMenu, VEXDialog> {
public:
  VEXDlgContextualMenu(VEXDialog* parent, const VEXString& name, std::uint64_t style = 0); // born hidden
  ~VEXDlgContextualMenu() override;

  /// Shows the menu and lets the receivers of an event clear and fill it. Without items it closes at once. The opener
  /// is told when it closes, unless it is gone. True: it stays open.
  bool PopUp(const std::function<void()>& fill = {}, std::function<void()> closed = {});
  static VEXDlgContextualMenu* GetOpened();         // null without one
  void SetVisibility(unsigned long state) override; // hiding it closes it

  /// Items of the menu itself, then UserChoose on any of them, also in submenus.
  std::vector<VEXDlgMenuItem*> GetItems() const;
  bool UserChoose(VEXDlgMenuItem*);
  bool UserLeave();

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;
  void RequestDelayedDestruction() override;

protected:
  bool IsFloating() const override { return true; }

private:
  void Close();
  bool IsOpenerGone() const;

  std::function<void()> _closed;
  bool _hasOpener = false;
};
