#pragma once

#include <array>

#include "VEXNearestOnCurve.h"

/// What counts of a curve, ends included.
struct VEXCurvePart {
  const VEXNearestOnCurve& search;
  VEXNearestOnCurve::Range range;
};

/// A short piece of a curve: a chord, and how far the curve may stray from it and turn.
struct VEXCurvePiece {
  double low, high;
  VEXMathPoint start, end;
  double stray, turn;
};

VEXMathPoint VEXPointAt(const VEXCurvePart&, double parameter);
std::vector<VEXCurvePiece> VEXPiecesOf(const VEXCurvePart&); // nearly straight ones, that do not turn back
std::array<VEXCurvePiece, 2> VEXHalve(const VEXCurvePart&, const VEXCurvePiece&);
