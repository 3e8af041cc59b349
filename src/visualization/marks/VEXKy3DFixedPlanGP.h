#pragma once

#include "VEXDynamicGP.h"

/// A rectangle around a point, along two directions. Its sizes, from the middle to the sides, are lengths of the model
/// or millimetres of the screen.
class VEXKy3DFixedPlanGP : public VEXClass<VEXKy3DFixedPlanGP, VEXDynamicGP, VEXBaseUnknown> {
public:
  VEXKy3DFixedPlanGP() : VEXKy3DFixedPlanGP({}, {}, {}, 0, 0, 1, 1) {}
  VEXKy3DFixedPlanGP(const VEXMathPointf& origin, const VEXMathDirectionf& first, const VEXMathDirectionf& second,
                     float firstSize, float secondSize, unsigned char filled, unsigned char onScreen)
      : _origin(origin), _first(first * firstSize), _second(second * secondSize), _isFilled(filled != 0),
        _isOnScreen(onScreen != 0) {}
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;
  VEXKy3DFixedPlanGP(const VEXKy3DFixedPlanGP&) = delete;

private:
  const VEXMathPointf _origin;
  const VEXMathVectorf _first, _second;
  const bool _isFilled, _isOnScreen;
};
