#pragma once

#include "VEXCldBody.h"
#include "VEXCldScan.h"
#include "VEXGeoFactory.h"

/// The side of a geometric factory that makes clouds.
class VEXGeoFactoryProtected : public VEXClass<VEXGeoFactoryProtected, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "VEXGeoFactory";
  static VEXGeoFactoryProtected* GetFactoryProtectedInterface(VEXGeoFactory*); // lives as long as the factory

  VEXCldBody* CreateCldBody(VEXCldBody* like = nullptr); // no cells
  VEXCldScan* CreateCldScan(VEXCldBody*);                // goes with the body, added to it or not; null without one

  void Remove(VEXGeometry*, int mode); // a body in either mode with the cells that no other body holds
};
