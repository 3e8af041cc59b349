#pragma once

#include "VEXClass.h"

/// A tag on points on clouds.
class VEXIKyPointOnCloud : public VEXClass<VEXIKyPointOnCloud, VEXBaseUnknown> {};
using VEXIKyPointOnCloud_var = VEXVar<VEXIKyPointOnCloud>;
