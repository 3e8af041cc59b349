#pragma once

#include "VEXClass.h"

/// A tag on features that turn the orientation of another one round.
class VEXIPHKInverse : public VEXClass<VEXIPHKInverse, VEXBaseUnknown> {};
using VEXIPHKInverse_var = VEXVar<VEXIPHKInverse>;
