#pragma once

#include "VEXClass.h"

/// The axis of a feature, as a part of it that can be picked.
class VEXICharacteristicAxis : public VEXClass<VEXICharacteristicAxis, VEXBaseUnknown> {};
using VEXICharacteristicAxis_var = VEXVar<VEXICharacteristicAxis>;
