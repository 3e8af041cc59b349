#pragma once

#include "VEXClass.h"

/// A tag on picked edges without faces.
class VEXIWireREdge : public VEXClass<VEXIWireREdge, VEXBaseUnknown> {};
using VEXIWireREdge_var = VEXVar<VEXIWireREdge>;
