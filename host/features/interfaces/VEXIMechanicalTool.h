#pragma once

#include "VEXClass.h"

/// A tag on the sets of a solid.
class VEXIMechanicalTool : public VEXClass<VEXIMechanicalTool, VEXBaseUnknown> {};
using VEXIMechanicalTool_var = VEXVar<VEXIMechanicalTool>;
