#include "VEXKy3DPointRep.h"

void VEXKy3DPointRep::Modify(const VEXMathPoint& position, VEXSymbolType symbol, float area) {
  _position = position;
  const VEXMathPointf at(position);
  if (auto* zone = Get<VEXKyHiddenAreaGP>())
    zone->Modify(position, area, true);
  else if (_hasArea)
    Hold(new VEXKyHiddenAreaGP(position, area, true));
  Hold(new VEX3DMarkerGP(&at.x, 1, symbol));
  SetBoundingElement({at, area, std::max(15.f, area)});
}

void VEXKy3DPointRep::SetSymbolType(VEXSymbolType symbol) {
  if (auto* marker = Get<VEX3DMarkerGP>())
    marker->SetSymbolType(symbol);
}

void VEXKy3DPointRep::WorkWithHidenArea(int on) {
  _hasArea = on != 0;
  if (!_hasArea)
    Hold<VEXKyHiddenAreaGP>(nullptr);
}
