#pragma once

#include "VEXISpecObject.h"
#include "VEXMathPlane.h"

enum VEXKyCPSymetryDef { VEXKyAcrossColumns = 1, VEXKyAcrossRows = 2 };

/// Finds the plane about which control points are symmetric.
class VEXKyCPSymmetryServices {
public:
  /// One plane for all features; E_FAIL when there is none.
  static HRESULT ComputeSymmetryPlane(const VEXListValVEXISpecObject_var&, VEXMathPlane&);

private:
  static HRESULT ComputeSymmetryPlane(const VEXISpecObject_var&, VEXMathPlane&);
  static unsigned char IsSamePlane(const VEXMathPlane&, const VEXMathPlane&);
  /// How to walk from a moved control point towards the border of its half.
  static void InitializeStartIndices(VEXKyCPSymetryDef, int rows, int columns, int row, int column, int& startRow,
                                     int& startColumn, int& endRow, int& endColumn, int& rowStep, int& columnStep);
};
