#pragma once

#include "VEXDynamicGP.h"

/// Nothing to be seen, but a grip for the mouse at the end of the light's arrow.
class VEXKyOriginHandleArea : public VEXClass<VEXKyOriginHandleArea, VEXDynamicGP> {
public:
  static constexpr int Marker = 12;
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

private:
  VEXMathPoint _point;
};
