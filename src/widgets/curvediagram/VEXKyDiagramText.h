#pragma once

#include "VEXDlgContextualMenu.h"
#include "VEXDlgPushItem.h"
#include "VEXMsgCatalog.h"

inline VEXUnicodeString VEXKyDiagramText(const char* key) {
  return VEXMsgCatalog::BuildMessage("VEXKyDlgCurveDiagram", key);
}

/// An item named by a text of the diagram. Its father, which may stand far from the menu, acts when it is chosen.
template <class C>
VEXDlgPushItem* VEXKyAddDiagramItem(VEXDlgContextualMenu* menu, const char* key, C* father,
                                    void (C::*act)(VEXCommand*, VEXNotification*, void*)) {
  auto* item = new VEXDlgPushItem(menu, VEXKyDiagramText(key).ConvertToChar());
  item->SetFather(father);
  father->AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(), act);
  return item;
}
