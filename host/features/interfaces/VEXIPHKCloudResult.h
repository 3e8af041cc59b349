#pragma once

#include "VEXClass.h"

/// A tag on clouds of points.
class VEXIPHKCloudResult : public VEXClass<VEXIPHKCloudResult, VEXBaseUnknown> {};
using VEXIPHKCloudResult_var = VEXVar<VEXIPHKCloudResult>;
