#pragma once

#include "VEXISpecObject.h"

/// A feature that stands in no tree was made for a pick, to stand for an edge, for example.
bool VEXKyIsMadeForPick(const VEXISpecObject_var&);

/// Removes such a feature, and those below it that were made for it alone. Any other stays.
void VEXKyEndMadeForPick(const VEXISpecObject_var&);
