/*
 * Counts a page in a tab container as open only while it is selected.
 */
#include "VEXDlgTabPage.h"

#include "VEXDlgTabContainer.h"

bool VEXDlgTabPage::IsOpen() const {
  const auto* container = dynamic_cast<const VEXDlgTabContainer*>(GetParent());
  return VEXDlgFrame::IsOpen() && (!container || container->GetSelectedPage() == this);
}
