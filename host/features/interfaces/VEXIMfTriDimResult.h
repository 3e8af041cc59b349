#pragma once

#include "VEXClass.h"

/// A tag on features whose body is made of solids.
class VEXIMfTriDimResult : public VEXClass<VEXIMfTriDimResult, VEXBaseUnknown> {};
using VEXIMfTriDimResult_var = VEXVar<VEXIMfTriDimResult>;
