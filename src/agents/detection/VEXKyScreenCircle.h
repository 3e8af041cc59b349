#pragma once

#include "VEXMathPoint.h"

class VEX3DRep;

/// A small dotted circle round a place that was found. It is never hit.
VEX3DRep* VEXKyMakeScreenCircle(const VEXMathPoint& centre);
