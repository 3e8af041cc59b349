#pragma once

#include "VEXKyScreenGP.h"

/// A disc that can be hit but is never seen. It makes small and thin things easier to catch.
class VEXKyHiddenAreaGP : public VEXKyScreenGP {
public:
  VEXKyHiddenAreaGP(const VEXMathPoint& centre, float radiusInMillimetres)
      : _centre(centre), _radius(radiusInMillimetres) {}
  void Modify(const VEXMathPoint& centre, float radiusInMillimetres) {
    _centre = VEXMathPointf(centre);
    _radius = radiusInMillimetres;
  }
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

protected:
  VEXMathPointf GetAnchor() const override { return _centre; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  VEXMathPointf _centre;
  float _radius;
};
