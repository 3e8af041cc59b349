#pragma once

#include "VEXIMfBRep.h"

class VEXBRepAccess;

/// Features that stand for a cell of another one, over its updates.
struct VEXBRepFeature {
  static VEXISpecObject_var Create(VEXBRepAccess&); // null when the feature of the cell is in no document
};
