#pragma once

#include "VEXDynamicGP.h"

/// A piece of a circle, by angles. A full circle is hit inside too.
class VEX2DArcCircleGP : public VEXClass<VEX2DArcCircleGP, VEXDynamicGP> {
public:
  VEX2DArcCircleGP(const VEXMathPoint2D& centre, double radius, double from, double to, int = 1, int = 0)
      : _centre(centre), _radius(radius), _from(from), _to(to) {}
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

private:
  VEXMathPoint2D _centre;
  double _radius, _from, _to;
};
