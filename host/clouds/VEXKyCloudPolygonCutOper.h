#pragma once

#include <array>
#include <vector>

#include "VEXCldBody.h"
#include "VEXMathPlane.h"

/// Cuts the facets of a cloud by planes, one after the other.
class VEXKyCloudPolygonCutOper {
public:
  explicit VEXKyCloudPolygonCutOper(const VEXCldBody*);
  void Run(const VEXMathPlane*);
  void InitGetResult() { _next = 0; }
  /// The next run of points, packed, new[], the caller's; null at the end. The first point closes a round one.
  float* GetResult(int& number);

private:
  using Side = std::array<int, 2>; // of a facet: its points, the lower rank first
  struct Cut {                     // through a facet, from side to side
    Side from, to;
  };
  std::vector<Cut> FindCuts(const std::vector<double>& heights) const;

  std::vector<VEXMathPoint> _points; // each place once
  std::vector<std::array<int, 3>> _facets;
  std::vector<std::vector<VEXMathPoint>> _runs;
  std::size_t _next = 0;
};
