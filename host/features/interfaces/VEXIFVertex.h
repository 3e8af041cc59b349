#pragma once

#include "VEXClass.h"

/// A tag on picked vertices.
class VEXIFVertex : public VEXClass<VEXIFVertex, VEXBaseUnknown> {};
using VEXIFVertex_var = VEXVar<VEXIFVertex>;
