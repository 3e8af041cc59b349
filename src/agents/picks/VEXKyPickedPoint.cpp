/*
 * Takes the intersection point that a graphic pick carries and moves it into the coordinates of
 * the edited part.
 */
#include "VEXKyPickedPoint.h"

#include "VEXGraphicElementIntersection.h"
#include "VEXKyPartPlacement.h"
#include "VEXPathElement.h"

std::optional<VEXMathPoint> VEXKyGetPickedPoint(VEXPathElement* path) {
  const VEXGraphicElementIntersection_var hit = path;
  if (!hit)
    return {};
  return VEXKyPartPlacement::GetCurrent().ToPart(hit->GetIntersectionPoint());
}
