#pragma once

#include <vector>

#include "VEXBody.h"
#include "VEXMathVector.h"
#include "VEXTopData.h"

/// Where the continuity handles of a fill stand, told from its boundaries alone: one wire each, the first 50 count.
class VEXKyFillSpecOperator {
public:
  VEXKyFillSpecOperator(VEXGeoFactory* factory, VEXTopData* data) : _factory(factory), _data(data) {}
  virtual ~VEXKyFillSpecOperator() = default;

  void CalculateManipulatorsPositions(VEXListPtrVEXBody* boundaries);    // the middle of each by length
  void GetBarycenterPoint(VEXMathPoint&, VEXListPtrVEXBody* boundaries); // computes these anew; untouched without any
  void GetContinuityPositions(VEXMathPoint positions[]) const;
  /// The normal of the fill at a point that is a corner of its first surface; at any other it is left as it was.
  void GetNormalDirection(VEXMathDirection&, VEXBody* fill, const VEXMathPoint& corner) const;

private:
  VEXVar<VEXGeoFactory> _factory;
  VEXTopData* _data;
  std::vector<VEXMathPoint> _positions;
};
