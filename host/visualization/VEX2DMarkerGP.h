#pragma once

#include "VEX2DPointsGP.h"
#include "VEXSymbolType.h"

/// The same symbol at each point, of constant size on the screen.
class VEX2DMarkerGP : public VEXClass<VEX2DMarkerGP, VEX2DPointsGP> {
public:
  VEX2DMarkerGP(const float* points, int n, VEXSymbolType symbol, int = 1) : VEXClass(points, n), _symbol(symbol) {}
  void SetSymbolType(VEXSymbolType symbol) { _symbol = symbol; }
  VEXSymbolType GetSymbolType() const { return _symbol; }

protected:
  void DrawOn(VEXRender& render) override { render.DrawMarkers(GetPoints(), GetNbPoints(), _symbol); }

private:
  VEXSymbolType _symbol;
};
