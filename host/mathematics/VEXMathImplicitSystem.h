#pragma once

#include <vector>

#include "VEXMathSetOfPointsND.h"

/// Low and high bound for each dimension.
struct VEXMathIntervalND {
  std::vector<double> low, high;
};

/// A system of equations that a set of points solves.
class VEXMathImplicitSystem {
public:
  virtual ~VEXMathImplicitSystem() = default;
  virtual int Solve(const VEXMathIntervalND&, const double* d, double value,
                    VEXMathSetOfPointsND& solutions) = 0; // and X·d = value
  virtual void GetTangent(const double* x, double* t) = 0;
};
