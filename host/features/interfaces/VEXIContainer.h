#pragma once

#include "VEXClass.h"

/// Where features are created.
class VEXIContainer : public VEXClass<VEXIContainer, VEXBaseUnknown> {};
using VEXIContainer_var = VEXVar<VEXIContainer>;
