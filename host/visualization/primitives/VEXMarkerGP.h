#pragma once

#include "VEXRender.h"
#include "VEXSymbolType.h"

/// What markers in space and in flat views have in common: the same symbol at each point, of constant size on the
/// screen.
template <class Self, class Points> class VEXMarkerGP : public VEXClass<Self, Points> {
public:
  VEXMarkerGP(const float* points, int n, VEXSymbolType symbol, int = 1)
      : VEXClass<Self, Points>(points, n), _symbol(symbol) {}
  void SetSymbolType(VEXSymbolType symbol) { _symbol = symbol; }
  VEXSymbolType GetSymbolType() const { return _symbol; }

protected:
  void DrawOn(VEXRender& render) override { render.DrawMarkers(this->GetPoints(), this->GetNbPoints(), _symbol); }

private:
  VEXSymbolType _symbol;
};
