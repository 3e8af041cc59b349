#pragma once

#include "VEXTopCreation.h"

/// A body of one vertex.
VEXTopVertex* VEXCreateTopPointXYZ(VEXGeoFactory*, VEXTopData*, double x, double y, double z);
