#pragma once

#include "VEX2DBagRep.h"

/// A bag that dims the reps it holds along with itself.
class VEXKy2DBagRep : public VEXClass<VEXKy2DBagRep, VEX2DBagRep> {
public:
  VEXKy2DBagRep() = default;
  VEXKy2DBagRep(const VEXKy2DBagRep&) = delete;

  void SetLowlightMode(unsigned on) override {
    for (int i = 0; i < GetNbChildren(); ++i)
      GetChild(i)->SetLowlightMode(on);
    VEXRep::SetLowlightMode(on);
  }
};
