#pragma once

#include <array>

#include "VEXNearestOnCurve.h"

/// What counts of a curve, ends included.
struct VEXCurvePart {
  const VEXNearestOnCurve& search;
  VEXNearestOnCurve::Range range;
};

VEXMathPoint VEXPointAt(const VEXCurvePart&, double parameter);
std::vector<VEXCurvePiece> VEXPiecesOf(const VEXCurvePart&); // nearly straight ones, that do not turn back
/// None where the curve runs to infinity, however short the piece has become.
bool VEXHasMiddle(const VEXCurvePiece&);
std::array<VEXCurvePiece, 2> VEXHalve(const VEXCurvePart&, const VEXCurvePiece&);
