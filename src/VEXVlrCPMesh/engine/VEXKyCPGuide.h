#pragma once

#include "VEXKyCPParameters.h"

/// The direction of a mesh line at a point: towards the next row (0), the one before (1), the next column (2) or the
/// one before (3). At a border the line keeps its sense. False where there is no line.
bool VEXKyGetLineWay(const VEXMathGridOfPoints&, int row, int column, int index, VEXMathVector& way);

/// Where the control points of a mesh may go when the hand makes a move: along with it, or each its own way.
class VEXKyCPGuide {
public:
  VEXKyCPGuide(const VEXKyCPParameters&, int mesh, const VEXMathGridOfPoints&, const VEXMathVector& move);

  /// By a part of the move; false: it stays.
  bool Move(int row, int column, double part, VEXMathPoint& point) const;
  /// As far and in the same direction as told; only what the mesh lies on is heeded.
  bool Shift(int row, int column, const VEXMathVector& by, VEXMathPoint& point) const;

private:
  bool FindWay(int row, int column, VEXMathVector& way) const;

  const VEXKyCPParameters& _parameters;
  const VEXMathGridOfPoints& _grid;
  VEXMathVector _move;
  VEXGeometry* _geometry = nullptr;
  double _length = 0; // of the move, below 0 against the direction of the hand
  int _mesh, _support = VEXKyCompassNormal;
  short _directionIndex = -1;
  unsigned char _snaps = 0;
};
