#pragma once

#include "VEXClass.h"

/// A tag on features whose body is made of surfaces.
class VEXIMfBiDimResult : public VEXClass<VEXIMfBiDimResult, VEXBaseUnknown> {};
using VEXIMfBiDimResult_var = VEXVar<VEXIMfBiDimResult>;
