/*
 * Adds no behaviour to VEXIndicator; it only narrows the viewpoint accepted to a 3D one.
 */
#pragma once

#include "VEX3DViewpoint.h"
#include "VEXIndicator.h"

class VEX3DIndicator : public VEXClass<VEX3DIndicator, VEXIndicator> {
public:
  VEX3DIndicator(VEXCommand* father, const VEXString& name, VEX3DViewpoint* viewpoint)
      : VEXClass(father, name, viewpoint) {}
};
