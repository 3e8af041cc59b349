#pragma once

#include "VEXNearestOnCurve.h"
#include "VEXPCurve.h"

/// The parameters at which a curve has points: all of them, but of a line on a surface those over the surface.
VEXNearestOnCurve::Range VEXNaturalRange(const VEXCurve*);
