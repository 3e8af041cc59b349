/*
 * Writes grids of points as nested nodes through the dump controller, where each Push needs its
 * Pull or later nodes land too deep. One dumper holds a single grid with its number and name; the
 * other gathers pointers to grids. Without a request for the dump, neither stores nor writes
 * anything.
 */
#include "VEXKyDumpMathGridOfPoints.h"
#include "VEXQMSDumpControlPoints.h"
#include "VEXSurfacicDumpController.h"

namespace {

using Controller = VEXSurfacicDumpController;

void WritePoints(const VEXMathGridOfPoints& grid, const char* node) {
  for (int i = 0; i < grid.GetNbRows(); ++i)
    for (int j = 0; j < grid.GetNbColumns(); ++j) {
      Controller::Push(node);
      Controller::Add("X", grid(i, j).x);
      Controller::Add("Y", grid(i, j).y);
      Controller::Add("Z", grid(i, j).z);
      Controller::Pull();
    }
}

} // namespace

int VEXQMSDumpControlPoints::IsDumpOn() {
  // Asked once, at the first call; a request made later in the run goes unseen.
  static const int on = Controller::DumpIsRequest("VEXQMSDumpControlPoints");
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
  Controller::Push(VEXString("ControlPointGrid_") + _name);
  Controller::Add("DumperName", "VEXQMSDumpControlPoints");
  Controller::Add("NumGrid", _number);
  // A negative number leaves the node without points.
  if (_number >= 0)
    WritePoints(_grid, "Point");
  Controller::Pull();
}

int VEXKyDumpMathGridOfPoints::IsDumpOn() {
  static const int on = Controller::DumpIsRequest("VEXKyDumpMathGridOfPoints");
  return on;
}

void VEXKyDumpMathGridOfPoints::Add(VEXMathGridOfPoints* grid) {
  if (IsDumpOn())
    _grids.Append(grid);
}

void VEXKyDumpMathGridOfPoints::Dump() {
  if (!IsDumpOn())
    return;
  Controller::Push("___MathGridOfPoints___");
  Controller::Add("MathGridOfPoints_Param_Dumper", "VEXSDumpMathGridOfPoints");
  for (const VEXMathGridOfPoints* grid : _grids) {
    Controller::Push("Grid_");
    // A null grid still gets its node, so the nodes match the grids added.
    if (grid)
      WritePoints(*grid, "Point_");
    Controller::Pull();
  }
  Controller::Pull();
}
