/*
 * Turns two lines into the points of the guide: the origins of both and a corner between them,
 * where the path bends at a right angle.
 */
#include "VEXKySnapDirRep.h"
#include "VEXLineType.h"
#include "VEXPalette.h"

VEXKySnapDirRep::VEXKySnapDirRep() {
  SetShowMode(1, 0);
  SetLineType(VEXLineType::Dashed);
  SetThickness(1);
  SetPickMode(1);
  SetColor(VEXPalette::Indigo);
}

void VEXKySnapDirRep::Modify(const VEXMathLine& reference, const VEXMathLine& snapped, const VEXUnicodeString& label) {
  const VEXMathPoint from = reference.GetOrigin(), to = snapped.GetOrigin();
  const VEXMathDirection along = reference.GetStep();
  // What remains of the snapped direction is perpendicular to the reference, so the two must not
  // be parallel.
  const VEXMathVector across = snapped.GetStep() - along * (along * snapped.GetStep());
  // From (0, 0, 0) along x, to (5, 3, 0) along y, the corner is (0, 3, 0).
  const VEXMathPoint corner = VEXMathLine(from, from + VEXMathDirection(across)).Project(to);
  Hold(new VEXKySnapDirGP(from, corner, to, snapped.GetStep(), label));
  const VEXMathPoint middle = from + (to - from) / 2;
  // The right angle puts the corner on the sphere around both origins; the factor leaves room
  // beyond it.
  SetBoundingElement({VEXMathPointf(middle), static_cast<float>(1.5 * middle.DistanceTo(from))});
}
