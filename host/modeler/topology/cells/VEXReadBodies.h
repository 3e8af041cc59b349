#pragma once

#include <string>
#include <vector>

#include "VEXBody.h"

/// The bodies of a file in the kernel's text format: one for each solid and each connected set of faces or edges. All
/// or none; a file that is truncated, foreign or invalid is a VEXError.
std::vector<VEXBody*> VEXReadBodies(VEXGeoFactory*, const std::string& file);
