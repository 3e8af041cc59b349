#pragma once

#include "VEXDynamicGP.h"

/// A line with a head at its end. Its length is in model units, the head's length in screen millimetres, its width a
/// part of that.
class VEX2DFixedArrowGP : public VEXClass<VEX2DFixedArrowGP, VEXDynamicGP> {
public:
  VEX2DFixedArrowGP(const VEXMathPoint2Df& start, const VEXMathDirection2D& direction, float length,
                    float headLength = 2, float headWidth = 0.4f, int = 1)
      : _start(start), _direction(direction), _length(length), _headLength(headLength), _headWidth(headWidth) {}
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

private:
  VEXMathPoint2Df _start;
  VEXMathDirection2D _direction;
  float _length, _headLength, _headWidth;
};
