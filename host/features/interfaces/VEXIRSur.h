#pragma once

#include "VEXClass.h"

/// A tag on picked faces.
class VEXIRSur : public VEXClass<VEXIRSur, VEXBaseUnknown> {};
using VEXIRSur_var = VEXVar<VEXIRSur>;
