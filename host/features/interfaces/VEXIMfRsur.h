#pragma once

#include "VEXClass.h"

/// A tag on features that stand for a face of another one.
class VEXIMfRsur : public VEXClass<VEXIMfRsur, VEXBaseUnknown> {};
using VEXIMfRsur_var = VEXVar<VEXIMfRsur>;
