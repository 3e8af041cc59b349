#pragma once

#include "VEXCommandHeader.h"

/// The header of a command that has a panel. A subclass names the files of its texts: its own at level 0, its base's at
/// level - 1; an empty name ends them.
class VEXAfrDialogCommandHeader : public VEXClass<VEXAfrDialogCommandHeader, VEXCommandHeader> {
public:
  VEXAfrDialogCommandHeader(const VEXString& name, int /*kind*/) : VEXClass(name) {}
  explicit VEXAfrDialogCommandHeader(VEXCommandHeader* like) : VEXClass(like) {}
  VEXCommandHeader* Clone() override { return new VEXAfrDialogCommandHeader(this); }
  virtual VEXString GetResourceFile(int level) { return ""; }
  virtual const char* GetFW() { return ""; } // the framework that has the files
};
