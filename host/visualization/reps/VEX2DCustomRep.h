#pragma once

#include "VEX2DRep.h"
#include "VEXCustomRep.h"

/// Draws primitives in a flat view.
class VEX2DCustomRep : public VEXCustomRep<VEX2DCustomRep, VEX2DRep> {};
