#pragma once

#include <functional>
#include <utility>
#include <vector>

/// The parts of a range over which something holds. It is asked at a hundred steps, and each change between two of them
/// is then found exactly.
std::vector<std::pair<double, double>> VEXPartsWhere(const std::function<bool(double)>& holds, double low, double high);
