#pragma once

#include "VEXExtIEdit.h"

/// Base of the editors of the workbench's features. A feature that the workbench doesn't know has none.
class VEXKyFeatureEdit : public VEXClass<VEXKyFeatureEdit, VEXExtIEdit> {
public:
  VEXCommand* Activate(VEXPathElement*) override;
  virtual VEXCommand* CreateEditCommand(VEXPathElement*) = 0;
};
