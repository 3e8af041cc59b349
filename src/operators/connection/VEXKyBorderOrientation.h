#pragma once

#include "VEXEdge.h"
#include "VEXFace.h"

// How the borders and ends of a connection run, each 1 or -1.

/// Whether a curve of an edge runs the way of the edge.
short VEXKyGetOrientationOnEdge(const VEXEdge*, const VEXCurve* member);

/// Times surface normal × derivative of the curve it points into the face. The side is that of the border in its loop,
/// which may be another edge than the one that the curve is of.
short VEXKyGetOrientationOfBorder(const VEXEdge*, const VEXFace*, const VEXCurve* member, short side);

/// How the loop of a face passes an edge where that curve is its border: a seam is passed both ways. 0 for a stranger.
short VEXKyGetSideOfBorder(const VEXEdge*, const VEXFace*, const VEXCurve* member);

short VEXKyGetOrientationOnSurface(const VEXFace*);
