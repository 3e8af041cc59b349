#pragma once

#include <limits>

#include "VEXNurbs.h"

/// All but the control points.
bool VEXKyHaveSameFrame(const VEXNurbsSurface&, const VEXNurbsSurface&);

/// How many control points lie elsewhere, up to so many; that is what it tells where the frames differ.
int VEXKyCountMoved(const VEXNurbsSurface&, const VEXNurbsSurface&, int most = std::numeric_limits<int>::max());

bool VEXKyIsSame(const VEXNurbsSurface&, const VEXNurbsSurface&);
bool VEXKyIsSame(const VEXNurbsCurve&, const VEXNurbsCurve&);
