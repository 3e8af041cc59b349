#pragma once

#include "VEX3DPointsGP.h"
#include "VEXMarkerGP.h"

/// Points in space.
class VEX3DMarkerGP : public VEXMarkerGP<VEX3DMarkerGP, VEX3DPointsGP> {
public:
  using VEXMarkerGP::VEXMarkerGP;
};
