#pragma once

#include <optional>

#include "VEXMathSetOfPointsND.h"

/// A cloud as it is seen in a plane: two coordinates for each point, along directions that count as they are given. The
/// cloud must outlive it.
class VEXKyCloudProjectOper {
public:
  VEXKyCloudProjectOper(VEXMathSetOfPointsND* points, const VEXMathPoint& origin, const VEXMathDirection& first,
                        const VEXMathDirection& second);
  VEXKyCloudProjectOper(const VEXKyCloudProjectOper&) = delete;
  VEXKyCloudProjectOper& operator=(const VEXKyCloudProjectOper&) = delete;

  void Run();                                                                 // again, when the cloud has changed
  VEXMathSetOfPointsND* GetResult() { return _result ? &*_result : nullptr; } // null without points
  void GetMaxima(double& first, double& second) const { first = _maxima[0], second = _maxima[1]; }

private:
  const VEXMathSetOfPointsND* _points;
  const VEXMathPoint _origin;
  const VEXMathDirection _first, _second;
  std::optional<VEXMathSetOfPointsND> _result;
  double _maxima[2] = {0, 0};
};
