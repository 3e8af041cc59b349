#pragma once

#include "VEXClass.h"

/// A tag on parallel curves.
class VEXIPHKCurvePar : public VEXClass<VEXIPHKCurvePar, VEXBaseUnknown> {};
using VEXIPHKCurvePar_var = VEXVar<VEXIPHKCurvePar>;
