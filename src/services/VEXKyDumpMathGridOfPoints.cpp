/*
 * Collects grids while the dump is on and writes them as nested nodes, with each Push closed by
 * its Pull.
 */
#include "VEXKyDumpMathGridOfPoints.h"
#include "VEXKyDumpPoints.h"

int VEXKyDumpMathGridOfPoints::IsDumpOn() {
  static const int on = VEXSurfacicDumpController::DumpIsRequest("VEXKyDumpMathGridOfPoints");
  return on;
}

void VEXKyDumpMathGridOfPoints::Add(VEXMathGridOfPoints* grid) {
  if (IsDumpOn())
    _grids.Append(grid);
}

void VEXKyDumpMathGridOfPoints::Dump() {
  if (!IsDumpOn())
    return;
  VEXSurfacicDumpController::Push("___MathGridOfPoints___");
  VEXSurfacicDumpController::Add("MathGridOfPoints_Param_Dumper", "VEXSDumpMathGridOfPoints");
  // A null grid still gets its empty node, so the nodes match the order of the Add calls.
  for (const VEXMathGridOfPoints* grid : _grids) {
    VEXSurfacicDumpController::Push("Grid_");
    if (grid)
      VEXKyDumpPoints(*grid, "Point_");
    VEXSurfacicDumpController::Pull();
  }
  VEXSurfacicDumpController::Pull();
}
