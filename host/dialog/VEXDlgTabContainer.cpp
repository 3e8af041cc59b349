/*
 * Shows one page at a time below a row of tabs. While _selected is null the first page counts as
 * selected, so the code asks GetSelectedPage instead of reading the field. Program and user both
 * select through SetSelectedPage, but the user's way first demands a page that is shown and
 * enabled. GetSize and WriteSvg each compute the width of a tab from its caption and have to
 * agree.
 */
#include "VEXDlgTabContainer.h"

#include <algorithm>

#include "VEXDlgLayout.h"
#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {
constexpr int Tabs = 24; // their height
}

std::vector<VEXDlgTabPage*> VEXDlgTabContainer::GetPages() const {
  std::vector<VEXDlgTabPage*> pages;
  for (VEXDialog* child : GetChildren())
    if (auto* page = dynamic_cast<VEXDlgTabPage*>(child))
      pages.push_back(page);
  return pages;
}

VEXDlgTabPage* VEXDlgTabContainer::GetSelectedPage() const {
  if (_selected)
    return _selected;
  const std::vector<VEXDlgTabPage*> pages = GetPages();
  return pages.empty() ? nullptr : pages.front();
}

void VEXDlgTabContainer::SetSelectedPage(VEXDlgTabPage* page, int notify) {
  if (!page || page->GetParent() != this)
    return;
  _selected = page;
  if (notify)
    SendNotification(this, GetTabSelectNotification());
}

void VEXDlgTabContainer::ForgetChild(VEXDialog* child) {
  // This has to come before the base class forgets the child, while its neighbours can still be
  // found from its place in the list.
  if (child == GetSelectedPage()) {
    const std::vector<VEXDlgTabPage*> pages = GetPages();
    const auto page = std::find(pages.begin(), pages.end(), child);
    // Of the pages A, B and C, losing B selects C, losing C selects B, and losing a sole page
    // leaves null.
    _selected = page + 1 != pages.end() ? page[1] : page != pages.begin() ? page[-1] : nullptr;
  }
  VEXDlgFrame::ForgetChild(child);
}

bool VEXDlgTabContainer::UserSelect(VEXDlgTabPage* page) {
  if (!page || page->GetParent() != this || page->GetVisibility() != VEXDlgShow ||
      page->GetSensitivity() != VEXDlgEnable)
    return false;
  return UserAct([this, page] { SetSelectedPage(page, 1); });
}

void VEXDlgTabContainer::GetSize(int& width, int& height) const {
  VEXDialog::GetSize(width, height);
  int titles = 0;
  for (const VEXDlgTabPage* page : GetPages())
    titles += VEXSvg::CharacterWidth * page->GetCaption().GetLength() + 16;
  width = std::max(width, titles);
  height += Tabs;
}

void VEXDlgTabContainer::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0, x = 0;
  GetArea(width, height);
  VEXSvg::WriteBox(out, 0, Tabs, width, height - Tabs, "fill=\"none\"");
  for (const VEXDlgTabPage* page : GetPages()) {
    const VEXUnicodeString caption = page->GetCaption();
    // A caption of 4 characters gives 7 * 4 + 16 = 44, which leaves 8 on either side of the text.
    const int tab = VEXSvg::CharacterWidth * caption.GetLength() + 16;
    VEXSvg::WriteBox(out, x, 0, tab, Tabs, page == GetSelectedPage() ? "fill=\"white\"" : "fill=\"#cfd8dc\"");
    VEXSvg::WriteText(out, x + 8, 16, caption.ConvertToChar());
    x += tab;
  }
  out << "<g transform=\"translate(0 " << Tabs << ")\">\n";
  VEXDlgLayout(*this).WriteSvg(out, width, height - Tabs);
  out << "</g>\n";
}
