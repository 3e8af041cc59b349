/*
 * Wraps one circle primitive, with a look of its own, in a new rep that is handed over to the
 * caller.
 */
#include "VEXKyScreenCircle.h"

#include "VEX3DCustomRep.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXLineType.h"
#include "VEXPalette.h"

VEX3DRep* VEXKyMakeScreenCircle(const VEXMathPoint& centre) {
  VEXGraphicAttributeSet look;
  look.SetColor(VEXPalette::Crimson);
  look.SetLineType(VEXLineType::Dotted);
  look.SetThickness(2);
  auto* circle = new VEX3DCustomRep;
  circle->AddGP(new VEXKyCircleOnScreenGP(centre, 5), look);
  circle->SetPickMode(1);
  return circle;
}
