#pragma once

#include "VEXEdgeCurve.h"
#include "VEXGeoFactory.h"

/// A point of an edge that is only to be read: it belongs to the part's factory, but isn't in the part.
VEXVar<VEXPointOnEdgeCurve> VEXMakePointOutside(VEXGeoFactory& home, VEXEdgeCurve*, const VEXCrvParam&);
