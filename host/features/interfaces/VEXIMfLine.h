#pragma once

#include "VEXClass.h"

/// A tag on lines.
class VEXIMfLine : public VEXClass<VEXIMfLine, VEXBaseUnknown> {};
using VEXIMfLine_var = VEXVar<VEXIMfLine>;
