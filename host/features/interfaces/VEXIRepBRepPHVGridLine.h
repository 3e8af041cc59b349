#pragma once

#include "VEXClass.h"

/// A picked line of a design grid, which is a VEXLine too. No grids are made here.
class VEXIRepBRepPHVGridLine : public VEXClass<VEXIRepBRepPHVGridLine, VEXBaseUnknown> {};
using VEXIRepBRepPHVGridLine_var = VEXVar<VEXIRepBRepPHVGridLine>;
