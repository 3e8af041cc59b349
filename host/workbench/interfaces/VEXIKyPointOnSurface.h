#pragma once

#include "VEXClass.h"

/// A tag on points on surfaces.
class VEXIKyPointOnSurface : public VEXClass<VEXIKyPointOnSurface, VEXBaseUnknown> {};
using VEXIKyPointOnSurface_var = VEXVar<VEXIKyPointOnSurface>;
