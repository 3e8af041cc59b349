/*
 * Shows a symbol with a pick zone around it, and can lend its look to many other points. Modify
 * replaces the marker but adjusts a zone that is already held; DrawFor sets the array that
 * DrawShading reads.
 */
#include "VEXKy3DPointRep.h"

#include "VEXScopeExit.h"

void VEXKy3DPointRep::Modify(const VEXMathPoint& position, VEXSymbolType symbol, float area) {
  _position = position;
  if (!_absolutePosition)
    _absolutePosition = position;
  const VEXMathPointf at(position);
  if (auto* zone = Get<VEXKyHiddenAreaGP>())
    zone->Modify(position, area, true);
  else if (_hasArea)
    Hold(new VEXKyHiddenAreaGP(position, area, true));
  Hold(new VEX3DMarkerGP(&at.x, 1, symbol));
  // Small areas still count as 15: an area of 4 gives 15, one of 20 gives 20.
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

void VEXKy3DPointRep::DrawFor(const VEXMathPointf* points, int n, VEXRender& render) {
  // Clears the borrowed array however the call ends, as it belongs to the caller.
  const VEXScopeExit alone([this] { _others = nullptr; });
  _others = points;
  _numberOfOthers = n;
  render.DrawRep(this);
}

void VEXKy3DPointRep::DrawShading(VEXRender& render, int second) {
  const auto* marker = Get<VEX3DMarkerGP>();
  if (!_others || !marker)
    VEXClass::DrawShading(render, second);
  else
    render.DrawMarkers(&_others->x, _numberOfOthers, marker->GetSymbolType());
}
