#pragma once

/// What of a mesh the mouse can take.
enum VEXKyManipulationFilter : int {
  VEXKyPointsAndMeshLines = 0, // near the end of a line its point
  VEXKyPointsOnly = 1,
  VEXKyMeshLinesOnly = 2
};
