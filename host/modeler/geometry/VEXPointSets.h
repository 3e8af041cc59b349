#pragma once

#include "VEXMathSetOfPointsND.h"
#include "VEXPointRow.h"

/// The first coordinates of each point, or chosen ones; what a point lacks is 0.
inline VEXPointRow VEXRowOf(const VEXMathSetOfPointsND& set, const std::vector<int>& coordinates) {
  VEXPointRow row{static_cast<int>(coordinates.size()), {}};
  const double* point = set.GetCoord();
  for (int i = 0; i < set.GetNumberOfPoints(); ++i, point += set.GetDimension())
    for (const int coordinate : coordinates)
      row.points.push_back(coordinate >= 0 && coordinate < set.GetDimension() ? point[coordinate] : 0);
  return row;
}
