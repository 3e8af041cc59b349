#pragma once

#include "VEXClass.h"

/// A tag on unlimited lines and planes.
class VEXIMfInfiniteResult : public VEXClass<VEXIMfInfiniteResult, VEXBaseUnknown> {};
using VEXIMfInfiniteResult_var = VEXVar<VEXIMfInfiniteResult>;
