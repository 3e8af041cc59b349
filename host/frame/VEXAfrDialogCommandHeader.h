#pragma once

#include "VEXCommandHeader.h"

/// A command header with a widget of its own in toolbars.
class VEXAfrDialogCommandHeader : public VEXClass<VEXAfrDialogCommandHeader, VEXCommandHeader> {
public:
  VEXAfrDialogCommandHeader(const VEXString& name, int) : VEXClass(name) {}
  explicit VEXAfrDialogCommandHeader(VEXCommandHeader* like) : VEXClass(like) {}
  VEXCommandHeader* Clone() override { return new VEXAfrDialogCommandHeader(this); }
  virtual VEXString GetResourceFile(int level) { return VEXString(); } // the catalogues of its texts
  virtual const char* GetFW() { return ""; }
};
