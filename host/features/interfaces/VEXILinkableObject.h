#pragma once

#include "VEXClass.h"

class VEXDocument;

/// Knows its document.
class VEXILinkableObject : public VEXClass<VEXILinkableObject, VEXBaseUnknown> {
public:
  virtual VEXDocument* GetDocument() = 0; // no reference added
};
using VEXILinkableObject_var = VEXVar<VEXILinkableObject>;
