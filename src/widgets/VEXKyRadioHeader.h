/*
 * A command header that can copy itself and puts its own resource file before those of its base
 * class.
 */
#pragma once

#include "VEXAfrDialogCommandHeader.h"

/// A command header whose texts belong to this library.
class VEXKyRadioHeader : public VEXClass<VEXKyRadioHeader, VEXAfrDialogCommandHeader> {
public:
  explicit VEXKyRadioHeader(const VEXString& name) : VEXClass(name, 1) {}

  VEXCommandHeader* Clone() override { return new VEXKyRadioHeader(static_cast<VEXCommandHeader*>(this)); }
  // Level 0 is this class; a higher level goes to the base class less one, so 2 here is 1 there.
  VEXString GetResourceFile(int level) override {
    return level > 0 ? VEXAfrDialogCommandHeader::GetResourceFile(level - 1) : VEXString("VEXKyRadioHeader");
  }
  const char* GetFW() override { return "VorlineResources"; }

private:
  explicit VEXKyRadioHeader(VEXCommandHeader* like) : VEXClass(like) {}
};
