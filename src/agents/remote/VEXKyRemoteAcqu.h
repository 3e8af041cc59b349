#pragma once

#include "VEXKyRemotePicking.h"

/// Finds positions on elements of the edited part: points with dimension 0, wires with 1.
class VEXKyRemoteAcqu : public VEXKyRemotePicking<VEXPathElementAgent> {
public:
  VEXKyRemoteAcqu(VEXGeoFactory* factory, const VEXString& name, int dimension)
      : VEXKyRemotePicking(factory, dimension, name) {}
  void SetSurfaceOnTheFlyMode(); // takes surfaces alone
};
using VEXKyRemoteAcqu_var = VEXVar<VEXKyRemoteAcqu>;
