#pragma once

#include "VEX3DCustomRep.h"
#include "VEXKy3DCombGP.h"

/// Shows a comb. What its labels say is worked out when somebody looks, however often the comb has changed before.
class VEXKyCombRep : public VEXClass<VEXKyCombRep, VEX3DCustomRep> {
public:
  explicit VEXKyCombRep(VEXKy3DCombGP* comb) : _comb(comb) {
    AddGP(comb, VEXGraphicAttributeSet(0xFD040400, 0x000000FF));
  }
  void SetTextsOld() { _areTextsOld = true; }
  bool AreTextsOld() const { return _areTextsOld; }
  void WriteTexts() {
    if (std::exchange(_areTextsOld, false))
      _comb->ComputeValuesAndText();
  }

  void DrawShading(VEXRender& render, int mode) override {
    WriteTexts();
    SetBoundingElement(_comb->GetBoundingSphere(render));
    VEX3DCustomRep::DrawShading(render, mode);
  }

private:
  VEXKy3DCombGP* const _comb; // ends with the rep
  bool _areTextsOld = true;
};
