#pragma once

#include <vector>

/// Where a contour passes between two neighbouring samples: (i, j) and the next one in the first index or the second.
struct VEXContourPoint {
  int i, j;
  bool isAlongFirst;
};

/// A line between samples above 0 and samples below it, from border to border or closed.
struct VEXContour {
  std::vector<VEXContourPoint> points; // of a closed one the first comes again at the end
  bool isClosed;
  bool isHigherRight; // as it runs, with the first index to the right and the second one up
};

/// A function sampled row by row.
struct VEXSampledValues {
  int rows, columns;
  std::vector<double> values;
  std::vector<char> isAbove; // what counts as above 0, for each of them

  std::size_t At(int i, int j) const {
    return static_cast<std::size_t>(i) * static_cast<std::size_t>(columns) + static_cast<std::size_t>(j);
  }
};

std::vector<VEXContour> VEXFindContours(const VEXSampledValues&);
