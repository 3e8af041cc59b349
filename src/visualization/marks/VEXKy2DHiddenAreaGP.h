#pragma once

#include "VEXDynamicGP.h"

/// A circle in a flat view that can be hit, inside too, and is seen only on demand.
class VEXKy2DHiddenAreaGP : public VEXDynamicGP {
public:
  VEXKy2DHiddenAreaGP(const VEXMathPoint2D& centre, float radius, unsigned char visible)
      : _centre(centre), _radius(radius), _isVisible(visible != 0) {}
  void SetVisibility(unsigned char visible) { _isVisible = visible != 0; }
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;
  VEXKy2DHiddenAreaGP(const VEXKy2DHiddenAreaGP&) = delete;

private:
  const VEXMathPoint2D _centre;
  const float _radius;
  bool _isVisible;
};
