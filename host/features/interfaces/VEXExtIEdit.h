#pragma once

#include "VEXIEdit.h"

class VEXDialog;

/// Base of the editors of features. They may stand in a panel of somebody else.
class VEXExtIEdit : public VEXClass<VEXExtIEdit, VEXIEdit> {
public:
  VEXCommand* Activate(VEXPathElement*) override { return nullptr; }
  virtual VEXDialog* GetInPanelEditor(VEXDialog*) { return nullptr; }
  virtual VEXDialog* GetPanelItem(VEXDialog*) { return nullptr; }
  virtual int Deactivate() { return 0; }
  virtual int IsActive() { return 0; }
};
