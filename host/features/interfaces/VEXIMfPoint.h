#pragma once

#include "VEXClass.h"

/// A tag on points.
class VEXIMfPoint : public VEXClass<VEXIMfPoint, VEXBaseUnknown> {};
using VEXIMfPoint_var = VEXVar<VEXIMfPoint>;
