#pragma once

#include "VEXBody.h"

/// The line of a constant parameter of a face through its place nearest to a point: of the two the one that runs most
/// nearly along the direction. It ends at the borders next to the point. VEXError when the point is outside.
VEXBody* VEXCreateParameterLine(VEXGeoFactory*, const VEXFace*, const VEXMathPoint& through,
                                const VEXMathVector& along);
