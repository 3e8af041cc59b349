#pragma once

#include "VEXDlgTabPage.h"

/// Pages one behind the other. The first one made is selected; when the selected one ends, its neighbour is.
class VEXDlgTabContainer : public VEXClass<VEXDlgTabContainer, VEXDlgFrame> {
public:
  using VEXClass::VEXClass;

  VEXDlgTabPage* GetSelectedPage() const; // null without pages
  void SetSelectedPage(VEXDlgTabPage*, int notify);
  VEXNotification* GetTabSelectNotification() { return Event<VEXDlgTabSelectNotification>(); }

  bool UserSelect(VEXDlgTabPage*);

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

protected:
  void ForgetChild(VEXDialog*) override;

private:
  std::vector<VEXDlgTabPage*> GetPages() const;
  VEXDlgTabPage* _selected = nullptr; // null: the first
};
