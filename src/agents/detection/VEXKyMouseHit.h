#pragma once

#include "VEXBody.h"
#include "VEXMathLine.h"

/// Where the mouse line meets a face.
struct VEXKyMouseHit {
  VEXFace* face = nullptr; // null: it meets none
  VEXSurParam param;
};

/// Of all hits the one nearest to a point: pictures of faces are a little off, so picked points only say which is
/// meant.
VEXKyMouseHit VEXKyHitFace(VEXFace*, const VEXMathLine& mouse, const VEXMathPoint& picked);
VEXKyMouseHit VEXKyHitBody(const VEXBody*, const VEXMathLine& mouse, const VEXMathPoint& picked);
