#pragma once

#include "VEXNurbs.h"
#include "VEXSurfaceSide.h"

// How far somebody can pull a control point beside a matched border. The surface is as the pull has left it.

/// Whether the control point has slid along the surface beside this corner, between its neighbours.
bool VEXKySlides(const VEXNurbsSurface&, bool isHighU, bool isHighV, int row, int column, const VEXMathVector& pull);

/// Whether the surface has turned over at this border, or would with a little more.
bool VEXKyTurnsOver(const VEXNurbsSurface&, const VEXSurfaceSide&, int row, int column, const VEXMathVector& pull);

/// So far along a side, from 0 to 1.
VEXSurParam VEXKyPlaceOn(const VEXNurbsSurface&, const VEXSurfaceSide&, double along);
