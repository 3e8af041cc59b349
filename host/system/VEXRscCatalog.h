#pragma once

#include "VEXMsgCatalog.h"

/// Names of icons and the like, kept in the message catalogues.
class VEXRscCatalog {
public:
  static VEXString BuildResource(const VEXString& catalogue, const VEXString& key) {
    return VEXMsgCatalog::BuildMessage(catalogue, key).ConvertToChar();
  }
};
