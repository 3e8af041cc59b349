#pragma once

#include "VEXClass.h"

/// Stripes of light that mirror in all that a viewer shows. Under other lights they make no sense.
class VEXNeonMap : public VEXClass<VEXNeonMap, VEXBaseUnknown> {};
