#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Moves the control points of a NURBS surface, in place, but for those that give its borders their order of
/// continuity: -1 none, 0 the border, 1 its tangency, 2 its curvature, 3 one more. Each run starts from the surface as
/// it was at creation.
class VEXSurVertexG2Modification : public VEXGeoOperator {
public:
  /// Of the borders: first and last row, first and last column.
  VEXSurVertexG2Modification(VEXSoftwareConfiguration*, VEXNurbsSurface*, const int (&orders)[4],
                             const VEXMathGridOfVectors& displacements);
  int Run() override;

private:
  VEXNurbsSurface_var _surface;
  VEXKernelRef _source;
  int _orders[4];
  VEXMathGridOfVectors _displacements;
};

/// The columns' borders come before those of the rows; it waits for Run.
VEXSurVertexG2Modification* CreateSurVertexG2Modification(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXNurbsSurface*,
                                                          int firstColumn, int lastColumn, int firstRow, int lastRow,
                                                          const VEXMathGridOfVectors& displacements);
