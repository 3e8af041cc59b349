#pragma once

#include "VEXUnicodeString.h"

/// A percentage with at most two decimals, half of the last one upwards; without its sign. One too large to be rounded
/// is written as it is.
VEXUnicodeString VEXKyPercentText(double percentage);
