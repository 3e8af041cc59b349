#pragma once

#include "VEXExtIVisu.h"

/// Shows a member of an interactive set by the rep that it holds at the time.
class VEXKyExt3DVisuISO : public VEXClass<VEXKyExt3DVisuISO, VEXExtIVisu, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "VEXKy3DISO";
  VEXRep* BuildRep() override;
  VEXRep* GiveRep() override { return BuildRep(); }
  int ModifyRep(const VEXNotification&) override { return 1; }
  void UnreferenceRep() override;
  VEXRep* GetRep() override { return BuildRep(); }
};
