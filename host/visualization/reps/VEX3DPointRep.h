/*
 * Keeps the point and symbol itself and overrides DrawShading to draw them.
 */
#pragma once

#include "VEX3DRep.h"
#include "VEXSymbolType.h"

/// One point.
class VEX3DPointRep : public VEXClass<VEX3DPointRep, VEX3DRep> {
public:
  explicit VEX3DPointRep(const VEXMathPointf&, VEXSymbolType = VEXSymbolPoint);
  void DrawShading(VEXRender&, int) override;

private:
  VEXMathPointf _point;
  VEXSymbolType _symbol;
};
