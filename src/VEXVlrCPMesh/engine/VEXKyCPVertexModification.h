#pragma once

#include "VEXGeometry.h"
#include "VEXMathGridOfPoints.h"
#include "VEXTemporary.h"

/// Moves control points, but for those that give the borders their continuity. The geometry stays as it is; it tells
/// what the points belong to. Levels are VEXKyCPContinuityLevel of low U, high U, low V and high V.
HRESULT VEXKyMoveControlPoints(const VEXGeometry*, const int (&levels)[4], const VEXMathGridOfVectors& displacements,
                               const VEXMathGridOfPoints& source, VEXMathGridOfPoints& result);

/// A NURBS geometry like that one, with these control points if they fit; null for others.
VEXTemporary<VEXGeometry> VEXKyCopyWithPoints(const VEXGeometry* like, const VEXMathGridOfPoints&);
