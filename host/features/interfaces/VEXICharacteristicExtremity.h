#pragma once

#include "VEXClass.h"

/// An end of a feature, as a part of it that can be picked.
class VEXICharacteristicExtremity : public VEXClass<VEXICharacteristicExtremity, VEXBaseUnknown> {};
using VEXICharacteristicExtremity_var = VEXVar<VEXICharacteristicExtremity>;
