#pragma once

#include <limits>
#include <vector>

#include "VEXGeometry.h"
#include "VEXMathPoint.h"

/// The points of a cloud, halved again and again across their widest side, so that the nearest are found at once.
class VEXCldTree {
public:
  explicit VEXCldTree(std::vector<VEXMathPoint> points);
  static const VEXCldTree& Of(const VEXGeometry* cloud); // kept with the cloud until its points change
  /// The nearest first, none from beyond a distance.
  std::vector<VEXMathPoint> FindNearest(const VEXMathPoint&, std::size_t number,
                                        double within = std::numeric_limits<double>::infinity()) const;

private:
  struct Found;
  void Halve(std::size_t from, std::size_t to);
  void Search(std::size_t from, std::size_t to, Found&) const;

  std::vector<VEXMathPoint> _points; // of each part the middle one parts the others
  std::vector<unsigned char> _axes;  // across which it does
};
