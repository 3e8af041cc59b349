/*
 * Tries the geometry as each NURBS kind and asks its sides until one is extrapolated; a failed
 * cast gives null, which counts as no.
 */
#include "VEXMargins.h"

#include "VEXNurbs.h"

bool VEXHidesMargins(const VEXGeometry* geometry) {
  const auto hides = [](const auto* nurbs, int sides) {
    for (int side = 0; nurbs && side < sides; ++side)
      if (nurbs->IsExtrapolated(side))
        return true;
    return false;
  };
  return hides(dynamic_cast<const VEXNurbsSurface*>(geometry), 4) ||
         hides(dynamic_cast<const VEXNurbsCurve*>(geometry), 2) || hides(dynamic_cast<const VEXPNurbs*>(geometry), 2);
}
