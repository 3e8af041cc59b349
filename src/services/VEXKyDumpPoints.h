#pragma once

#include "VEXMathGridOfPoints.h"
#include "VEXSurfacicDumpController.h"

/// Writes a node for each point of a grid into the open dump.
inline void VEXKyDumpPoints(const VEXMathGridOfPoints& grid, const char* node) {
  for (int i = 0; i < grid.GetNbRows(); ++i)
    for (int j = 0; j < grid.GetNbColumns(); ++j) {
      VEXSurfacicDumpController::Push(node);
      VEXSurfacicDumpController::Add("X", grid(i, j).x);
      VEXSurfacicDumpController::Add("Y", grid(i, j).y);
      VEXSurfacicDumpController::Add("Z", grid(i, j).z);
      VEXSurfacicDumpController::Pull();
    }
}
