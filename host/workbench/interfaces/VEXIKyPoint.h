#pragma once

#include "VEXClass.h"

/// A tag on points.
class VEXIKyPoint : public VEXClass<VEXIKyPoint, VEXBaseUnknown> {};
using VEXIKyPoint_var = VEXVar<VEXIKyPoint>;
