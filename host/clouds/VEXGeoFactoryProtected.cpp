/*
 * Makes clouds on behalf of a geometric factory: the methods reach the factory behind this
 * interface and leave bodies and cells with it.
 */
#include "VEXGeoFactoryProtected.h"

#include "VEXFillDictionary.h"

namespace {
const VEXFillDictionary cloudFactory(VEXGeoFactoryProtected::MetaObject(), VEXGeoFactoryProtected::MetaObject());

// The cast is unchecked and relies on this interface extending nothing but a VEXGeoFactory.
VEXGeoFactory* FactoryOf(const VEXGeoFactoryProtected* side) { return static_cast<VEXGeoFactory*>(side->GetImpl()); }
} // namespace

VEXGeoFactoryProtected* VEXGeoFactoryProtected::GetFactoryProtectedInterface(VEXGeoFactory* factory) {
  return VEXVar<VEXGeoFactoryProtected>(factory); // a part of the factory, which keeps it
}

VEXCldBody* VEXGeoFactoryProtected::CreateCldBody(VEXCldBody*) {
  const auto body = VEXCldBody_var::Take(new VEXCldBody);
  return FactoryOf(this)->Hold<VEXCldBody>(body);
}

// A cell is known to both the factory and its body, so neither call can be left out.
void VEXGeoFactoryProtected::Adopt(VEXCldBody* body, VEXCldCell* cell) {
  FactoryOf(this)->Adopt(cell);
  body->Keep(cell);
}

void VEXGeoFactoryProtected::Remove(VEXGeometry* geometry, int mode) { FactoryOf(this)->Remove(geometry, mode); }
