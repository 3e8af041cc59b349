/*
 * Keeps the children's colour equal to the bag's: each colour setter first changes the bag, then
 * PassColourOn reads the result back and hands it to the children that IsColoured accepts.
 */
#pragma once

#include "VEX3DBagRep.h"

/// A bag whose colour also reaches those of its reps that have one of their own.
class VEXKyColouredBagRep : public VEX3DBagRep {
public:
  VEXKyColouredBagRep() = default;
  VEXKyColouredBagRep(const VEXKyColouredBagRep&) = delete;

  void SetGraphicAttributeSet(const VEXGraphicAttributeSet& attributes) override {
    VEX3DBagRep::SetGraphicAttributeSet(attributes);
    PassColourOn();
  }
  void SetColor(unsigned index) override {
    VEX3DBagRep::SetColor(index);
    PassColourOn();
  }
  void SetColorRGBA(unsigned r, unsigned g, unsigned b, unsigned a = 255) override {
    VEX3DBagRep::SetColorRGBA(r, g, b, a);
    PassColourOn();
  }

protected:
  // Override it to let some reps keep their own colour.
  virtual bool IsColoured(const VEXRep*) const { return true; }
  void PassColourOn() {
    unsigned r, g, b, a;
    GetColorRGBA(r, g, b, a);
    for (int k = 0; k < GetNbChildren(); ++k)
      if (IsColoured(GetChild(k))) {
        // Both the index and the components are passed, as a rep has both.
        GetChild(k)->SetColor(GetGraphicAttributeSet().GetColor());
        GetChild(k)->SetColorRGBA(r, g, b, a);
      }
  }
};
