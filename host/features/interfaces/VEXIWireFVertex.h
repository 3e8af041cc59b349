#pragma once

#include "VEXClass.h"

/// A tag on picked vertices of wires.
class VEXIWireFVertex : public VEXClass<VEXIWireFVertex, VEXBaseUnknown> {};
using VEXIWireFVertex_var = VEXVar<VEXIWireFVertex>;
