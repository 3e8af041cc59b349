#pragma once

#include "VEXKyScreenGP.h"
#include "VEXMathPlane.h"

/// A square of a plane around its origin, of constant size on the screen, filled and with an outline of its own colour.
class VEXKy3DShadedPlaneGP : public VEXKyScreenGP {
public:
  VEXKy3DShadedPlaneGP(const VEXMathPlane&, float sizeInMillimetres, unsigned char filled, unsigned char outlined,
                       unsigned char = 0);

protected:
  VEXMathPointf GetAnchor() const override { return VEXMathPointf(_plane.GetOrigin()); }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  const VEXMathPlane _plane;
  const float _size;
  const bool _isFilled, _isOutlined;
  VEXGraphicAttributeSet _outline;
};
