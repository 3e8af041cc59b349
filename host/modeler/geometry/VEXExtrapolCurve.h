#pragma once

#include "VEXGeoOperator.h"

/// A curve extrapolation of an older kind. Nobody makes one any more; those that are handed around can be removed.
class VEXExtrapolCurve : public VEXGeoOperator {};
