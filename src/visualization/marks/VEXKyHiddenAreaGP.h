#pragma once

#include "VEXKyScreenGP.h"

/// A disc that can be hit but is never seen. It makes small and thin things easier to catch. Where it stands for a
/// point, who aims right at that gets it, whatever label lies over it.
class VEXKyHiddenAreaGP : public VEXKyScreenGP {
public:
  VEXKyHiddenAreaGP(const VEXMathPoint& centre, float radiusInMillimetres, bool isPoint = false)
      : _centre(centre), _radius(radiusInMillimetres), _isPoint(isPoint) {}
  void Modify(const VEXMathPoint& centre, float radiusInMillimetres, bool isPoint = false) {
    _centre = VEXMathPointf(centre);
    _radius = radiusInMillimetres;
    _isPoint = isPoint;
  }
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

protected:
  VEXMathPointf GetAnchor() const override { return _centre; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  static void DrawDisc(VEXRender&, const VEXKyScreenFrame&, float radius);

  VEXMathPointf _centre;
  float _radius;
  bool _isPoint;
};
