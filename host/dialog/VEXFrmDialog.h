#pragma once

#include "VEXDlgDialog.h"

/// A dialog of the application; base of nearly all panels.
class VEXFrmDialog : public VEXClass<VEXFrmDialog, VEXDlgDialog> {
public:
  using VEXClass::VEXClass;
};
