#pragma once

#include "VEXCell.h"

/// Whether two shapes may come near each other, by their boxes: one is widened, and both have a margin for their size.
/// What has no box is near to nothing.
bool VEXKyMayMeet(const VEXGeometry*, const VEXGeometry*, double widening);

/// Whether any of one list may meet any of another.
bool VEXKyMayMeet(const VEXListPtrVEXCell&, const VEXListPtrVEXCell&, double widening);
