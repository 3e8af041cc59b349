#pragma once

#include "VEXClass.h"

/// A tag on geometrical sets.
class VEXIPHKTool : public VEXClass<VEXIPHKTool, VEXBaseUnknown> {};
using VEXIPHKTool_var = VEXVar<VEXIPHKTool>;
