#pragma once

#include "VEXSpecTransaction.h"

struct VEXSpecObjServices {
  /// Of the feature's document, to register records in; null when no step is open.
  static VEXSpecTransaction* GetCurrentTransaction(const VEXISpecObject_var& feature);
};
