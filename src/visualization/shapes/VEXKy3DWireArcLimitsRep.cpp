/*
 * Turns the points that VEXKyFindArcLimits returns into cross markers, one primitive for each
 * point. The public constructors first delegate to the private one, which sets the look, and then
 * call Modify, so that Show finds the attributes in place. Show replaces the whole content each
 * time.
 */
#include "VEXKy3DWireArcLimitsRep.h"

#include "VEX3DMarkerGP.h"
#include "VEXKyArcLimits.h"
#include "VEXPalette.h"

VEXKy3DWireArcLimitsRep::VEXKy3DWireArcLimitsRep() {
  VEXGraphicAttributeSet look;
  look.SetColor(VEXPalette::Amber);
  look.SetNoPick(1);
  look.SetThickness(2);
  SetGraphicAttributeSet(look);
}

VEXKy3DWireArcLimitsRep::VEXKy3DWireArcLimitsRep(VEXWire& wire) : VEXKy3DWireArcLimitsRep() { Modify(wire); }

VEXKy3DWireArcLimitsRep::VEXKy3DWireArcLimitsRep(VEXCurve* curve, const VEXCrvLimits* limits)
    : VEXKy3DWireArcLimitsRep() {
  Modify(curve, limits);
}

void VEXKy3DWireArcLimitsRep::Modify(VEXWire& wire) { Show(VEXKyFindArcLimits(wire)); }

void VEXKy3DWireArcLimitsRep::Modify(VEXCurve* curve, const VEXCrvLimits* limits) {
  // Old markers still go without a curve, because Show clears before it adds.
  if (!curve)
    return Show({});
  VEXCrvLimits present;
  if (!limits)
    curve->GetLimits(present);
  Show(VEXKyFindArcLimits(*curve, limits ? *limits : present));
}

void VEXKy3DWireArcLimitsRep::Show(const std::vector<VEXMathPoint>& points) {
  EmptyGPs();
  for (const VEXMathPoint& point : points) {
    const VEXMathPointf at(point);
    AddGP(new VEX3DMarkerGP(&at.x, 1, VEXSymbolCross), GetGraphicAttributeSet());
  }
}
