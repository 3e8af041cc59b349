#pragma once

#include "VEX3DRep.h"
#include "VEXBagRep.h"

/// Holds reps.
class VEX3DBagRep : public VEXBagRep<VEX3DBagRep, VEX3DRep> {};
