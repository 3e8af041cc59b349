#pragma once

#include "VEXKySphericManipBaseGP.h"
#include "VEXPalette.h"

/// A small circle round the arrow of the light, found by the mouse before it is seen.
class VEXKyThirdCircleGP : public VEXClass<VEXKyThirdCircleGP, VEXKySphericManipBaseGP> {
public:
  void SetShown(unsigned char on) { _isShown = on; }
  void SetHidden(unsigned char on) { _isHidden = on; }
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

private:
  VEXGraphicAttributeSet _attributes = MakeAttributes(VEXPalette::Indigo, 2);
  unsigned char _isShown = 0, _isHidden = 0;
};
