/*
 * Turns a scan round in place: reversing all floats makes 1 2 3 4 5 6 into 6 5 4 3 2 1, and the
 * swap in each triple then gives 4 5 6 1 2 3.
 */
#include "VEXCldScan.h"

#include <algorithm>

void VEXCldScan::Invert() {
  std::reverse(_xyz.begin(), _xyz.end());
  for (std::size_t i = 0; i < _xyz.size(); i += 3)
    std::swap(_xyz[i], _xyz[i + 2]);
  Change();
}
