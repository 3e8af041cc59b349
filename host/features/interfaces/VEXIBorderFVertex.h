#pragma once

#include "VEXClass.h"

/// A tag on picked vertices at the border of faces.
class VEXIBorderFVertex : public VEXClass<VEXIBorderFVertex, VEXBaseUnknown> {};
using VEXIBorderFVertex_var = VEXVar<VEXIBorderFVertex>;
