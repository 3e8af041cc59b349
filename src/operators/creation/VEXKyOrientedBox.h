#pragma once

#include "VEXMathPlane.h"

/// A box along the directions in which points are spread, the least spread first.
class VEXKyOrientedBox {
public:
  void SetAxes(const VEXMathVectorf axes[3], const VEXMathPointf& origin) {
    std::copy(axes, axes + 3, _axes);
    _origin = origin;
  }
  void GetAxes(VEXMathVectorf axes[3], VEXMathPointf& origin) const { // the mean of the points
    std::copy(_axes, _axes + 3, axes);
    origin = _origin;
  }
  void SetExtent(int axis, float extent) { _extents[axis] = extent; } // from 0
  void GetExtents(float extents[3]) const { std::copy(_extents, _extents + 3, extents); }

private:
  VEXMathVectorf _axes[3];
  VEXMathPointf _origin;
  float _extents[3] = {};
};

// Of packed points in single precision. An index is the place of a point's x: 0, 3, 6; without indices all points
// count. False when there are no points, or more indices than points.

/// A plane with the direction of least spread first and its normal along the greatest. False also when the points all
/// but coincide; its origin then is where they lie.
bool FitPlaneToPoints(const float* xyz, int count, const int* indices, int indexCount, VEXMathPlane&);
/// Three coordinates for each point: along both directions of the plane and along its normal.
bool ComputePlaneCoordinates(const float* xyz, int count, const int* indices, int indexCount, const VEXMathPlane&,
                             float* out);
/// The stride must be 1, 2 or 3.
bool ComputeOrientedBox(const float* xyz, int count, const int* indices, int indexCount, short stride,
                        VEXKyOrientedBox&);
