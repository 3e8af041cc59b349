#pragma once

#include "VEXClass.h"

/// A tag on projections.
class VEXIPHKProject : public VEXClass<VEXIPHKProject, VEXBaseUnknown> {};
using VEXIPHKProject_var = VEXVar<VEXIPHKProject>;
