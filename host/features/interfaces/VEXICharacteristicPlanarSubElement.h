#pragma once

#include "VEXClass.h"

/// A planar part of a feature that can be picked.
class VEXICharacteristicPlanarSubElement : public VEXClass<VEXICharacteristicPlanarSubElement, VEXBaseUnknown> {};
using VEXICharacteristicPlanarSubElement_var = VEXVar<VEXICharacteristicPlanarSubElement>;
