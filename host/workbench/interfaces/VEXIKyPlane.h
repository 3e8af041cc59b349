#pragma once

#include "VEXClass.h"

/// A tag on planes.
class VEXIKyPlane : public VEXClass<VEXIKyPlane, VEXBaseUnknown> {};
using VEXIKyPlane_var = VEXVar<VEXIKyPlane>;
