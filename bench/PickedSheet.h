/*
 * Makes a feature from a wavy net, and a path to a cell of a feature that has a body; dimension 1
 * asks for an edge, 2 for a face.
 */
#pragma once

#include <cmath>

#include "VEXBRepDecode.h"
#include "VEXDriver.h"
#include "VEXIPathAccess.h"
#include "VEXKyCurveBasedServices.h"

/// A wavy sheet of 100 by 100 control points.
inline VEXISpecObject_var AddWavySheet(VEXDriver& hand) {
  VEXMathGridOfPoints net(100, 100);
  for (int i = 0; i < 100; ++i)
    for (int j = 0; j < 100; ++j)
      net(i, j) = {i - 50.0, j - 50.0, 4 * std::sin(i * 0.11) * std::cos(j * 0.13)};
  return hand.AddSurface(net, 3, 3);
}

/// To its first cell of that dimension.
inline VEXPathElement_var PathToCell(const VEXISpecObject_var& feature, int dimension) {
  // The body must have at least one cell of that dimension, since the first, cells[1], is taken.
  VEXListPtrVEXCell cells;
  FindBodyInSpec(feature)->GetAllCells(cells, dimension);
  const VEXIPathAccess_var access(VEXBRepDecode(VEXCell_var(cells[1]), VEXIGeometricalElement_var(feature)));
  return VEXPathElement_var::Take(access->GetPath());
}
