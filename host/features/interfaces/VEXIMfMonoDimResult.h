#pragma once

#include "VEXClass.h"

/// A tag on features whose body is made of curves.
class VEXIMfMonoDimResult : public VEXClass<VEXIMfMonoDimResult, VEXBaseUnknown> {};
using VEXIMfMonoDimResult_var = VEXVar<VEXIMfMonoDimResult>;
