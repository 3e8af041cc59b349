#pragma once

#include "VEXDialog.h"

/// Base of composite widgets and viewers.
class VEXDlgFrame : public VEXClass<VEXDlgFrame, VEXDialog> {
public:
  using VEXClass::VEXClass;
};
