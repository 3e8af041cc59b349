#pragma once

#include "VEX2DPolygonGP.h"
#include "VEX2DRep.h"
#include "VEXPrimitiveRep.h"

/// A polygon in a flat view.
class VEX2DPolygonRep : public VEXPrimitiveRep<VEX2DPolygonRep, VEX2DRep> {
public:
  VEX2DPolygonRep(const float* points, int n, int filled) { Show(new VEX2DPolygonGP(points, n, filled)); }
};
