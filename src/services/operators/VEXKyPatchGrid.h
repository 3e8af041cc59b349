#pragma once

#include "VEXMathGridOfPoints.h"
#include "VEXMathPlane.h"

/// A patch between four corners with evenly spaced points. It has one point more than degrees either way.
class VEXKyPatchGrid {
public:
  /// A rectangle on a plane, from its origin, or centred on it, to a point.
  VEXKyPatchGrid(VEXMathPlane&, VEXMathPoint&, int degreeU, int degreeV, int centred);
  VEXKyPatchGrid(int degreeU, int degreeV);

  void GetCornerPoints(VEXMathPoint&, VEXMathPoint& alongU, VEXMathPoint& alongV, VEXMathPoint& opposite) const;
  /// Corners are named round the patch, from 1, the second along V. Unless one alone is moved, those after it follow,
  /// so that a patch which is drawn corner by corner is complete at every step.
  void ModifyGridPoint(VEXMathPoint&, int index, unsigned char single);
  void SetDegrees(const int& u, const int& v);
  const VEXMathGridOfPoints& GetGrid() const { return _grid; }

private:
  void UpdateGrid();

  VEXMathPoint _corners[4]; // (0, 0), along U, along V, opposite
  VEXMathGridOfPoints _grid;
  int _degreeU, _degreeV;
};
