#include "VEXDlgContextualMenu.h"

#include <algorithm>

#include "VEXDlgMenuItem.h"
#include "VEXEventScope.h"
#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {
VEXDlgContextualMenu* theOpened = nullptr;
} // namespace

VEXDlgContextualMenu::VEXDlgContextualMenu(VEXDialog* parent, const VEXString& name, std::uint64_t style)
    : VEXClass(parent, name, style) {
  VEXDialog::SetVisibility(VEXDlgHide);
}

VEXDlgContextualMenu::~VEXDlgContextualMenu() {
  if (theOpened == this)
    theOpened = nullptr;
}

VEXDlgContextualMenu* VEXDlgContextualMenu::GetOpened() {
  return theOpened && !theOpened->IsEnding() ? theOpened : nullptr;
}

bool VEXDlgContextualMenu::PopUp(const std::function<void()>& fill, std::function<void()> closed) {
  const VEXEventScope event;
  if (theOpened)
    theOpened->Close();
  theOpened = this;
  _closed = std::move(closed);
  _hasOpener = GetFather() != nullptr;
  VEXDialog::SetVisibility(VEXDlgShow);
  if (fill)
    fill();
  if (theOpened == this && GetChildren().empty())
    Close();
  return theOpened == this;
}

void VEXDlgContextualMenu::Close() {
  if (theOpened != this)
    return;
  theOpened = nullptr;
  VEXDialog::SetVisibility(VEXDlgHide);
  if (const std::function<void()> closed = std::exchange(_closed, nullptr); closed && !IsOpenerGone())
    closed();
}

bool VEXDlgContextualMenu::IsOpenerGone() const { return _hasOpener && (!GetFather() || GetFather()->IsEnding()); }

void VEXDlgContextualMenu::SetVisibility(unsigned long state) {
  if (state == VEXDlgHide)
    Close();
  VEXDialog::SetVisibility(state);
}

void VEXDlgContextualMenu::RequestDelayedDestruction() {
  Close();
  VEXDialog::RequestDelayedDestruction();
}

std::vector<VEXDlgMenuItem*> VEXDlgContextualMenu::GetItems() const {
  std::vector<VEXDlgMenuItem*> items;
  for (VEXDialog* child : GetChildren())
    if (auto* item = dynamic_cast<VEXDlgMenuItem*>(child); item && item->GetVisibility() == VEXDlgShow)
      items.push_back(item);
  return items;
}

bool VEXDlgContextualMenu::UserChoose(VEXDlgMenuItem* item) {
  const VEXDialog* top = item;
  while (top && top != this)
    top = top->GetParent();
  if (theOpened != this || !top || !item->CanBeChosen() || !item->IsReachable())
    return false;
  const VEXEventScope event;
  item->Act();
  Close();
  return true;
}

bool VEXDlgContextualMenu::UserLeave() {
  if (theOpened != this)
    return false;
  const VEXEventScope event;
  Close();
  return true;
}

void VEXDlgContextualMenu::GetSize(int& width, int& height) const {
  width = 80;
  height = 8;
  for (const VEXDlgMenuItem* item : GetItems()) {
    int itemWidth = 0, itemHeight = 0;
    item->GetSize(itemWidth, itemHeight);
    width = std::max(width, itemWidth);
    height += itemHeight;
  }
}

void VEXDlgContextualMenu::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0, y = 4;
  GetSize(width, height);
  VEXSvg::WriteBox(out, 0, 0, width, height);
  for (const VEXDlgMenuItem* item : GetItems()) {
    out << "<g transform=\"translate(0 " << y << ")\"" << (item->IsReachable() ? "" : " opacity=\"0.4\"") << ">\n";
    item->WriteSvg(out);
    out << "</g>\n";
    int itemWidth = 0, itemHeight = 0;
    item->GetSize(itemWidth, itemHeight);
    y += itemHeight;
  }
}
