/*
 * Looks up a key in the message catalogue of the quick connection panel.
 */
#pragma once

#include "VEXMsgCatalog.h"

inline VEXUnicodeString VEXKyCChkText(const VEXString& key) {
  return VEXMsgCatalog::BuildMessage("VEXKyCChkDialogQuick", key);
}
