#pragma once

#include "VEXISpecObject.h"

/// A feature that stands for cells, and in no tree, was made for a pick. Others in no tree are those of a command that
/// goes on below.
bool VEXKyIsMadeForPick(const VEXISpecObject_var&);

/// Removes such a feature if nothing stands on it. Any other stays.
void VEXKyEndMadeForPick(const VEXISpecObject_var&);
