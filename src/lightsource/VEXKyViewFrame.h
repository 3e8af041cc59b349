#pragma once

#include "VEX3DViewpoint.h"
#include "VEXMathAxis.h"

/// The directions of a view. What is given in a view leads to the right, up and towards the eye.
class VEXKyViewFrame {
public:
  VEXKyViewFrame() = default; // of a view along -Z with Y upwards
  explicit VEXKyViewFrame(const VEX3DViewpoint& view) { view.GetAxes(_right, _up, _sight); }

  VEXMathDirection ToModel(const VEXMathVector& inView) const {
    return VEXMathDirection(_right * inView.x + _up * inView.y - _sight * inView.z);
  }
  VEXMathDirection ToView(const VEXMathVector& inModel) const {
    return VEXMathDirection(inModel * _right, inModel * _up, -(inModel * _sight));
  }

private:
  VEXMathVector _right{1, 0, 0}, _up{0, 1, 0}, _sight{0, 0, -1};
};
