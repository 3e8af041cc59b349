#pragma once

#include "VEX3DRep.h"
#include "VEXCustomRep.h"

/// Draws primitives.
class VEX3DCustomRep : public VEXCustomRep<VEX3DCustomRep, VEX3DRep> {};
