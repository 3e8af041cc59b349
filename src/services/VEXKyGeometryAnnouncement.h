#pragma once

#include "VEXIKyDatumFactory.h"

/// Tells a feature that its geometry was written in place: its body follows, and so does who stands on it. Nothing
/// without a feature.
void VEXKyAnnounceGeometry(const VEXISpecObject_var& feature, const VEXIKyDatumFactory_var&, int undoRedoContext);
