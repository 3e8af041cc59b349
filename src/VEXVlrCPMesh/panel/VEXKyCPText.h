/*
 * Looks up panel texts in one message catalog, with an optional default.
 */
#pragma once

#include "VEXMsgCatalog.h"

inline VEXUnicodeString VEXKyCPText(const VEXString& key, const VEXUnicodeString& byDefault = "") {
  return VEXMsgCatalog::BuildMessage("VEXKyCPFrame", key, byDefault);
}
