#pragma once

#include "VEXKySphericManipBaseGP.h"
#include "VEXMathPlane.h"
#include "VEXPalette.h"

/// A short arc with an arrow head at each end, along which the light is turned. Highlighted, it shows the whole circle,
/// which can't be taken.
class VEXKyArcCircleArrowGP : public VEXClass<VEXKyArcCircleArrowGP, VEXKySphericManipBaseGP> {
public:
  explicit VEXKyArcCircleArrowGP(const VEXMathPlane& plane) : _plane(plane) {}
  void SetHighlight(unsigned char on);
  void SetHidden(unsigned char on) { _isHidden = on; }
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

private:
  std::vector<VEXMathPoint> MakeArc(double radius, double from, double step, int count) const;

  VEXMathPlane _plane;
  VEXGraphicAttributeSet _arc = MakeAttributes(VEXPalette::Green), _rest = MakeAttributes(VEXPalette::Indigo, 2);
  unsigned char _isHighlighted = 0, _isHidden = 0;
};
