#pragma once

#include "VEXIKyDressUpVisuTunning.h"
#include "VEXISpecObject.h"

/// What tunes the display of a curve or surface feature, with a reference. Null for any other.
VEXIKyDressUpVisuTunning* GetDressUpVisuTunning(const VEXISpecObject_var& feature);
