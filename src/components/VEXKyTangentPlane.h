#pragma once

#include <optional>

#include "VEXCurve.h"
#include "VEXSurface.h"

/// Neither null nor parallel.
bool VEXKyHavePlane(const VEXMathVector&, const VEXMathVector&);

/// The directions in which the parameters of a surface run at a place, neither null nor parallel. Where a side has
/// shrunk to a point, or two borders meet without a corner, those just beside it count. VEXError without any.
struct VEXKyTangentPlane {
  VEXKyTangentPlane(const VEXSurface&, const VEXSurParam&);

  VEXMathVector alongU, alongV;
  VEXMathDirection normal;
};

/// Towards the inside of the bend. On a straight part the nearest bent place counts; nothing on a straight curve.
std::optional<VEXMathDirection> VEXKyGetNormal(const VEXCurve&, const VEXCrvParam&);

/// Where a curve leads from a place. Where poles lie on each other it stands still: the way just beside counts, as long
/// as that in the middle. VEXError when it never moves.
VEXMathVector VEXKyGetTangent(const VEXCurve&, const VEXCrvParam&);
