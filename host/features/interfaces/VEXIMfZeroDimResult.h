#pragma once

#include "VEXClass.h"

/// A tag on features whose body is made of points.
class VEXIMfZeroDimResult : public VEXClass<VEXIMfZeroDimResult, VEXBaseUnknown> {};
using VEXIMfZeroDimResult_var = VEXVar<VEXIMfZeroDimResult>;
