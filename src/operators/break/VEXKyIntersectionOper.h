#pragma once

#include "VEXMathDirection.h"
#include "VEXTopOperator.h"

/// Where two bodies meet: in space, or as seen along a direction. Run answers 1 when they do, 0 when not, -1 for two
/// bodies whose dimensions do not allow it. GetResult stays the operator's; the results on the bodies are the caller's.
class VEXKyIntersectionOper : public VEXTopOperator {
public:
  VEXKyIntersectionOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}

  // E_FAIL and null when there is none.
  virtual HRESULT GetResultOnFirstBody(VEXBody*&) = 0;
  virtual HRESULT GetResultOnSecondBody(VEXBody*&) = 0;   // of a point: a copy of it
  virtual HRESULT IsTrueIntersection(unsigned char&) = 0; // 0 when one was projected onto the other
};

/// Mode 0 works in space, any other along the direction. E_FAIL for a first body that is empty.
HRESULT VEXCreateTopKyIntersectionOp(VEXGeoFactory*, VEXTopData*, const VEXBody* first, const VEXBody* second,
                                     unsigned char mode, const VEXMathDirection*, VEXKyIntersectionOper*&);
void Remove(VEXKyIntersectionOper*);
