#pragma once

#include "VEXClass.h"

/// A picked point of a design grid, which is a VEXPoint too. No grids are made here.
class VEXIRepBRepPHVGridPoint : public VEXClass<VEXIRepBRepPHVGridPoint, VEXBaseUnknown> {};
using VEXIRepBRepPHVGridPoint_var = VEXVar<VEXIRepBRepPHVGridPoint>;
