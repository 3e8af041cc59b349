#pragma once

#include "VEXClass.h"

class VEXCommand;
class VEXPathElement;

/// Opens the editor of a feature.
class VEXIEdit : public VEXClass<VEXIEdit, VEXBaseUnknown> {
public:
  virtual VEXCommand* Activate(VEXPathElement*) = 0; // the host runs the command; null: nothing
};
using VEXIEdit_var = VEXVar<VEXIEdit>;
