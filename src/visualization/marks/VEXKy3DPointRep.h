#pragma once

#include <optional>

#include "VEX3DMarkerGP.h"
#include "VEX3DRep.h"
#include "VEXKyHiddenAreaGP.h"
#include "VEXKyPrimitiveRep.h"

/// A symbol at a point, with a hidden area that makes it easier to hit.
class VEXKy3DPointRep
    : public VEXClass<VEXKy3DPointRep, VEXKyPrimitiveRep<VEX3DRep, VEX3DMarkerGP, VEXKyHiddenAreaGP>, VEX3DRep> {
public:
  VEXKy3DPointRep() = default; // nothing is seen until it is told where
  VEXKy3DPointRep(const VEXMathPoint& position, VEXSymbolType symbol, float areaInMillimetres) {
    Modify(position, symbol, areaInMillimetres);
  }

  void Modify(const VEXMathPoint& position, VEXSymbolType, float areaInMillimetres);
  void SetSymbolType(VEXSymbolType);
  void WorkWithHidenArea(int on); // 0 takes the area away at once; 1 brings it back with the next Modify

  VEXMathPoint GetPosition() const { return _position; }
  // A second point for whoever shows this one; it is not drawn. It starts where this one is first shown, and stays.
  VEXMathPoint GetAbsolutePosition() const { return _absolutePosition.value_or(VEXMathPoint()); }
  void SetAbsolutePosition(const VEXMathPoint& point) { _absolutePosition = point; }

  /// Draws the symbol at all these points, as this one looks.
  void DrawFor(const VEXMathPointf* points, int n, VEXRender&);
  void DrawShading(VEXRender&, int) override;

private:
  VEXMathPoint _position;
  std::optional<VEXMathPoint> _absolutePosition;
  bool _hasArea = true;
  const VEXMathPointf* _others = nullptr; // while it is drawn for them
  int _numberOfOthers = 0;
};
