#pragma once

#include "VEXBody.h"
#include "VEXCldBody.h"

/// Lays edges onto a cloud along a direction.
class VEXCldTopProjectionOper {
public:
  explicit VEXCldTopProjectionOper(VEXGeoFactory* factory) : _factory(factory) {}
  /// A new body with a scan for each edge that meets the cloud, which strays from it by the sag at most; null when none
  /// does. The cloud also counts as far beyond its border as the reach.
  VEXCldBody* Run(int, double sag, double reach, unsigned char, unsigned char, VEXCldBody* cloud,
                  const VEXMathVector& direction, const VEXListPtrVEXCell& edges);

private:
  VEXGeoFactory* _factory;
};
