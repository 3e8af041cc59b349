#pragma once

#include "VEXDynamicGP.h"

/// An arrow head of constant size on the screen, its tip at a point. The length is in screen millimetres; the width is
/// a part of it or, above 1, in pixels.
class VEX2DArrowSymbolGP : public VEXClass<VEX2DArrowSymbolGP, VEXDynamicGP> {
public:
  VEX2DArrowSymbolGP(const VEXMathPoint2Df& point, const VEXMathDirection2D& direction, float length, float width,
                     int symbol, int = 0)
      : _point(point), _direction(direction), _length(length), _width(width), _symbol(symbol) {}
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;
  int GetSymbolType() const { return _symbol; }

private:
  VEXMathPoint2Df _point;
  VEXMathDirection2D _direction;
  float _length, _width;
  int _symbol;
};
