#pragma once

#include "VEX2DRep.h"
#include "VEXBagRep.h"

/// Holds reps of a flat view.
class VEX2DBagRep : public VEXBagRep<VEX2DBagRep, VEX2DRep> {};
