#pragma once

#include "VEXKyCPPlanes.h"
#include "VEXKyCPVisualAid.h"

/// Shows the planes towards which harmonising flattens the rows and columns of a mesh.
class VEXKyCPHarmonizationPlanesRep : public VEXKyCPVisualAid {
public:
  /// 1: the planes of all rows and columns; 2: those through the current point.
  HRESULT SetMode(int mode) {
    _mode = mode;
    return S_OK;
  }
  /// Where there is no current point, the other one counts, whatever its signs.
  HRESULT SetIndices(int row, int column, int otherRow, int otherColumn) {
    _row = row, _column = column, _otherRow = otherRow, _otherColumn = otherColumn;
    return S_OK;
  }
  HRESULT Refresh(const VEXMathGridOfPoints&); // while it is active

  // See VEXKyComputeRowPlane.
  HRESULT ComputeRowPlane(const VEXMathGridOfPoints& grid, int kind, int row, int column, unsigned char setOrigin,
                          VEXMathPlane& plane) const {
    return VEXKyComputeRowPlane(grid, kind, row, column, setOrigin, plane);
  }
  HRESULT ComputeColumnPlane(const VEXMathGridOfPoints& grid, int kind, int row, int column, unsigned char setOrigin,
                             VEXMathPlane& plane) const {
    return VEXKyComputeColumnPlane(grid, kind, row, column, setOrigin, plane);
  }

private:
  void Draw(const VEXMathPlane&) const;

  int _mode = 1;
  int _row = 0, _column = 0, _otherRow = 0, _otherColumn = 0;
};
