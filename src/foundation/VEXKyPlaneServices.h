#pragma once

#include "VEXMathPlane.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXResult.h"

/// The plane that lies nearest to the points, by least squares. E_FAIL without points or when they all but coincide.
HRESULT ComputeMeanPlane(const VEXMathSetOfPointsND* points, VEXMathPlane&);

/// 1 when the parts that the mask names are equal: 1 the normals, 2 the origins, 4 the normals and first directions.
unsigned char IsPlaneEqual(const VEXMathPlane&, const VEXMathPlane&, int mask);

/// 1 when every point is within the tolerance, which counts up to 0.1.
unsigned char AllPointsAreInThePlane(const VEXMathSetOfPointsND* points, const VEXMathPlane&, double tolerance);
