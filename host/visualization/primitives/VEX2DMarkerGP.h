#pragma once

#include "VEX2DPointsGP.h"
#include "VEXMarkerGP.h"

/// Points in a flat view.
class VEX2DMarkerGP : public VEXMarkerGP<VEX2DMarkerGP, VEX2DPointsGP> {
public:
  using VEXMarkerGP::VEXMarkerGP;
};
