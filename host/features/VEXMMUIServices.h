#pragma once

#include "VEXISpecObject.h"

class VEXPathElement;

struct VEXMMUIServices {
  static VEXISpecObject_var GetPart(VEXBaseUnknown*); // of a feature; null handle for anything else
  /// What people read of the object at the end of a path. Kind 3: its name in the tree.
  static VEXUnicodeString GetDisplayName(VEXPathElement*, int kind);
};
