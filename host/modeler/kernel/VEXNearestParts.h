#pragma once

#include <functional>
#include <utility>
#include <vector>

/// Something that lies at a distance over a part of a parameter.
struct VEXDistantPart {
  double low, high;
  std::function<double(double)> distance;
};

/// What is left of each when only the nearest counts at every parameter; of equal ones the first.
std::vector<std::vector<std::pair<double, double>>> VEXNearestParts(const std::vector<VEXDistantPart>&,
                                                                    double tolerance);
