/*
 * Keeps the last grid it was given, with number and name, and writes it as one block of the dump;
 * while the dump is off, both steps return without copying or writing.
 */
#include "VEXQMSDumpControlPoints.h"
#include "VEXKyDumpPoints.h"

int VEXQMSDumpControlPoints::IsDumpOn() {
  static const int on = VEXSurfacicDumpController::DumpIsRequest("VEXQMSDumpControlPoints");
  return on;
}

void VEXQMSDumpControlPoints::SetControlPoints(const int& number, const VEXMathGridOfPoints& grid,
                                               const VEXString& name) {
  if (IsDumpOn())
    _number = number, _grid = grid, _name = name;
}

void VEXQMSDumpControlPoints::Dump() {
  if (!IsDumpOn())
    return;
  VEXSurfacicDumpController::Push(VEXString("ControlPointGrid_") + _name);
  VEXSurfacicDumpController::Add("DumperName", "VEXQMSDumpControlPoints");
  VEXSurfacicDumpController::Add("NumGrid", _number);
  // The initial -1 means that no grid was set.
  if (_number >= 0)
    VEXKyDumpPoints(_grid, "Point");
  VEXSurfacicDumpController::Pull();
}
