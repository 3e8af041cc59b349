#pragma once

#include "VEXClass.h"

/// A tag on picked edges.
class VEXIREdge : public VEXClass<VEXIREdge, VEXBaseUnknown> {};
using VEXIREdge_var = VEXVar<VEXIREdge>;
