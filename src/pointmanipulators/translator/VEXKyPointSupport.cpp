/*
 * Picks the support for a geometry by asking each kind in turn; the first that answers wins, so a
 * new kind must be added to the list at the right position.
 */
#include "VEXKyPointSupport.h"

#include <typeinfo>

#include "VEXKyFreePoint.h"
#include "VEXKyPointOnCloud.h"
#include "VEXKyPointOnCurve.h"
#include "VEXKyPointOnSurface.h"
#include "VEXKyPointOnWire.h"

std::unique_ptr<VEXKyPointSupport> VEXKyPointSupport::Create(VEXGeometry* geometry) {
  for (const auto create : {VEXKyFreePoint::Create, VEXKyPointOnWire::Create, VEXKyPointOnCurve::Create,
                            VEXKyPointOnSurface::Create, VEXKyPointOnCloud::Create})
    if (auto support = create(geometry))
      return support;
  return nullptr;
}

bool VEXKyPointSupport::IsLike(const VEXKyPointSupport& other) const { return typeid(*this) == typeid(other); }

void VEXKyPointSupport::SetReference(VEXKyTranslatedPoint& point, const VEXKyPlace& place) {
  _reference = place;
  // When the place can't be evaluated, the initial axis keeps its old origin.
  if (VEXMathPoint at; Eval(place, at))
    point._InitialAxis.SetOrigin(at);
}
