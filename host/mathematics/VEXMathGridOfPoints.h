/*
 * Opens the grid's checked access and its array, protected in the template, to callers as points
 * or as vectors. The arrays run row by row, so in 2 rows by 3 columns item (1, 0) is entry 3, and
 * a pointer to them lasts until the next Resize.
 */
#pragma once

#include "VEXMathGrid.h"
#include "VEXMathPoint.h"

class VEXMathGridOfPoints : public VEXMathGrid<VEXMathPoint> {
public:
  using VEXMathGrid::VEXMathGrid;
  int GetPoint(int i, int j, VEXMathPoint& point) const { return Get(i, j, point); }
  int SetPoint(int i, int j, const VEXMathPoint& point) { return Set(i, j, point); }
  VEXMathPoint* GetPointArray() { return GetArray(); } // null when empty
  const VEXMathPoint* GetPointArray() const { return GetArray(); }
};

class VEXMathGridOfVectors : public VEXMathGrid<VEXMathVector> {
public:
  using VEXMathGrid::VEXMathGrid;
  int GetVector(int i, int j, VEXMathVector& vector) const { return Get(i, j, vector); }
  int SetVector(int i, int j, const VEXMathVector& vector) { return Set(i, j, vector); }
  VEXMathVector* GetVectorArray() { return GetArray(); }
  const VEXMathVector* GetVectorArray() const { return GetArray(); }
};

using VEXListPtrVEXMathGridOfPoints = VEXListPtr<VEXMathGridOfPoints>;
using VEXListValVEXMathGridOfPoints = VEXListVal<VEXMathGridOfPoints>;
