#pragma once

#include "VEX3DPointsGP.h"
#include "VEXSymbolType.h"

/// The same symbol at each point, of constant size on the screen.
class VEX3DMarkerGP : public VEXClass<VEX3DMarkerGP, VEX3DPointsGP> {
public:
  VEX3DMarkerGP(const float* points, int n, VEXSymbolType symbol, int = 1) : VEXClass(points, n), _symbol(symbol) {}
  void SetSymbolType(VEXSymbolType symbol) { _symbol = symbol; }
  VEXSymbolType GetSymbolType() const { return _symbol; }

protected:
  void DrawOn(VEXRender& render) override { render.DrawMarkers(GetPoints(), GetNbPoints(), _symbol); }

private:
  VEXSymbolType _symbol;
};
