#pragma once

#include "VEXClass.h"

/// A tag on picked edges with one face.
class VEXIBorderREdge : public VEXClass<VEXIBorderREdge, VEXBaseUnknown> {};
using VEXIBorderREdge_var = VEXVar<VEXIBorderREdge>;
