/*
 * Hands out the rep that the shown object already holds instead of building one, looking it up
 * anew at each request. Unreferencing clears it on both sides; an implementation of another class
 * gives null.
 */
#pragma once

#include "VEXExtIVisu.h"
#include "VEXKy3DISO.h"

/// Shows a member of an interactive set by the rep that it owns.
class VEXKyExt3DVisuISO : public VEXClass<VEXKyExt3DVisuISO, VEXExtIVisu, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "VEXKy3DISO";

  VEXRep* BuildRep() override {
    const VEXKy3DISO* shown = GetShown();
    return _rep = shown ? shown->GetRep() : nullptr;
  }
  VEXRep* GiveRep() override { return BuildRep(); }
  VEXRep* GetRep() override { return BuildRep(); }
  int ModifyRep(const VEXNotification&) override { return 1; }
  void UnreferenceRep() override {
    _rep = nullptr;
    if (VEXKy3DISO* shown = GetShown())
      shown->SetRep(nullptr);
  }

private:
  VEXKy3DISO* GetShown() const { return dynamic_cast<VEXKy3DISO*>(GetImpl()); }
};
