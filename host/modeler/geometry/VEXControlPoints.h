#pragma once

#include "VEXNurbs.h"

/// All control points of a surface at once: much faster than one by one.
VEXMathGridOfPoints& VEXReadControlPoints(const VEXNurbsSurface&, VEXMathGridOfPoints&);
