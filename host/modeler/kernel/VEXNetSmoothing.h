#pragma once

#include <vector>

#include "VEXMathVector.h"

/// Values in rows and columns, row by row; a single row or column serves a curve.
struct VEXNet {
  int rows, columns;
  std::vector<VEXMathVector> values;
};

/// Takes the bends out of a net: the least sum of the squared changes and, times the factor, of the squared second
/// differences along rows and columns. What may not move stays. On a net of displacements it spreads those of a border.
/// The accuracy is what may be left of the first error.
void VEXSmooth(VEXNet& net, const std::vector<char>& mayMove, double factor, double accuracy = 1e-11);
