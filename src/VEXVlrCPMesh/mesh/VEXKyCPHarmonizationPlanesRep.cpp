/*
 * Fills a bag with shaded squares for planes of the rows and columns. Refresh empties the bag and
 * asks for planes by mode: mean planes of all rows and columns, or three-point planes at one
 * point. Draw adds the square; a plane that cannot be computed is left out.
 */
#include "VEXKyCPHarmonizationPlanesRep.h"

#include <climits>

#include "VEXKy3DShadedPlaneRep.h"
#include "VEXPalette.h"

HRESULT VEXKyCPHarmonizationPlanesRep::Refresh(const VEXMathGridOfPoints& grid) {
  unsigned char active;
  GetActive(active);
  if (!active || !GetBag())
    return S_OK;
  Empty();
  PlaceBag();
  VEXMathPlane plane;
  const auto drawRow = [&](int kind, int row, int column) {
    if (SUCCEEDED(ComputeRowPlane(grid, kind, row, column, 1, plane)))
      Draw(plane);
  };
  const auto drawColumn = [&](int kind, int row, int column) {
    if (SUCCEEDED(ComputeColumnPlane(grid, kind, row, column, 1, plane)))
      Draw(plane);
  };
  if (_mode == 1) {
    for (int row = 0; row < grid.GetNbRows(); ++row)
      drawRow(VEXKyCPMeanPlane, row, 0);
    for (int column = 0; column < grid.GetNbColumns(); ++column)
      drawColumn(VEXKyCPMeanPlane, 0, column);
  } else if (_mode == 2) {
    const bool isCurrent = _row >= 0 && _column >= 0;
    // The other point counts by size alone: (-3, 2) gives row 3, column 2. INT_MIN has no positive
    // counterpart in int, so it is raised to -INT_MAX before std::abs.
    const int row = isCurrent ? _row : std::abs(std::max(_otherRow, -INT_MAX)),
              column = isCurrent ? _column : std::abs(std::max(_otherColumn, -INT_MAX));
    drawRow(VEXKyCPThreePointPlane, row, column);
    drawColumn(VEXKyCPThreePointPlane, row, column);
  }
  return S_OK;
}

void VEXKyCPHarmonizationPlanesRep::Draw(const VEXMathPlane& plane) const {
  const VEXMathDirection along = plane.GetFirstDirection(); // the second one may be nearly the same
  const VEXMathPlane upright(plane.GetOrigin(), along, VEXMathDirection(plane.GetNormal() ^ along));
  auto* square = new VEXKy3DShadedPlaneRep(upright, 5, 0, 1, 1);
  square->SetColor(VEXPalette::Indigo);
  GetBag()->AddChild(square);
}
