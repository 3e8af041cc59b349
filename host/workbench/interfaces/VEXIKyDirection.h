#pragma once

#include "VEXClass.h"

/// A tag on directions.
class VEXIKyDirection : public VEXClass<VEXIKyDirection, VEXBaseUnknown> {};
using VEXIKyDirection_var = VEXVar<VEXIKyDirection>;
