#pragma once

#include "VEXClass.h"

/// A tag on the part itself.
class VEXIPrtPart : public VEXClass<VEXIPrtPart, VEXBaseUnknown> {};
using VEXIPrtPart_var = VEXVar<VEXIPrtPart>;
