#pragma once

#include "VEXKySphericManipBaseGP.h"
#include "VEXPalette.h"

/// The arrow that shows where the light comes from: it leads from the sphere towards its centre.
class VEXKyLightSourceDirectionGP : public VEXClass<VEXKyLightSourceDirectionGP, VEXKySphericManipBaseGP> {
public:
  void SetMarkerShown(unsigned char on) { _hasMarker = on; } // on the sphere
  void SetCrossShown(unsigned char on) { _hasCross = on; }   // at the centre
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

private:
  VEXGraphicAttributeSet _cross = MakeAttributes(VEXPalette::Highlight), _arrow = MakeAttributes(VEXPalette::Crimson);
  unsigned char _hasMarker = 0, _hasCross = 0;
};
