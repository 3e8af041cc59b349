/*
 * Copies the poles of the kernel's B-spline surface into the caller's grid in one pass and returns
 * that same grid. The grid is made anew only if its numbers of rows or columns differ.
 */
#include "VEXControlPoints.h"

#include <algorithm>

#include "VEXKernel.h"

VEXMathGridOfPoints& VEXReadControlPoints(const VEXNurbsSurface& surface, VEXMathGridOfPoints& grid) {
  const auto& spline = *static_cast<const Geom_BSplineSurface*>(surface.GetKernel().Get());
  const TColgp_Array2OfPnt& poles = spline.Poles();
  if (grid.GetNbRows() != poles.NbRows() || grid.GetNbColumns() != poles.NbColumns())
    grid = VEXMathGridOfPoints(poles.NbRows(), poles.NbColumns());
  const gp_Pnt* first = &poles.Value(poles.LowerRow(), poles.LowerCol()); // row by row, as in the grid
  std::transform(first, first + poles.Size(), grid.GetPointArray(),
                 [](const gp_Pnt& pole) { return VEXFromKernel(pole); });
  return grid;
}
