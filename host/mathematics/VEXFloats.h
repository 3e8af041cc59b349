#pragma once

#include <vector>

/// Adds the coordinates of a point or a direction, as graphics take them.
template <class Triple> void VEXAppendFloats(std::vector<float>& floats, const Triple& triple) {
  for (const double coordinate : {triple.x, triple.y, triple.z})
    floats.push_back(static_cast<float>(coordinate));
}
