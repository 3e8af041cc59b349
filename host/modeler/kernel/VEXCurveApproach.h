#pragma once

#include "VEXCurvePart.h"

/// A place where two curves come near each other.
struct VEXApproach {
  double t[2] = {};
  VEXMathPoint point[2];
  double distance = -1;
};

VEXApproach VEXFindClosest(const VEXCurvePart&, const VEXCurvePart&);

/// The four ends with the nearest points of the other curve.
std::vector<VEXApproach> VEXEndsOf(const VEXCurvePart&, const VEXCurvePart&);

/// Two pieces that may come near each other, and where their chords are nearest.
struct VEXPiecePair {
  VEXCurvePiece a, b;
  double least; // they are no nearer than this
  double s, t;
};

VEXPiecePair VEXCompare(const VEXCurvePiece&, const VEXCurvePiece&);
/// The pairs of pieces that may come within a distance.
std::vector<VEXPiecePair> VEXPairsWithin(const std::vector<VEXCurvePiece>&, const std::vector<VEXCurvePiece>&,
                                         double distance);
/// The way from a pair to the place near it where the curves are nearest. Without distance when it leads farther than
/// to the pieces beside them.
VEXApproach VEXDescend(const VEXCurvePart&, const VEXCurvePart&, const VEXPiecePair& from);
