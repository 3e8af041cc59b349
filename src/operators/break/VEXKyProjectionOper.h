#pragma once

#include <memory>

#include "VEXBody.h"
#include "VEXMathDirection.h"
#include "VEXTopData.h"

/// Projects a body onto another, along its normals or along a direction: a body for each piece. They are the caller's
/// once taken. Bodies of other parts are copied for it. Copies of the operator share all it has.
class VEXKyProjectionOper {
public:
  VEXKyProjectionOper(VEXGeoFactory*, VEXBody* support, VEXBody* projected, VEXTopData*, VEXMathDirection* = nullptr);

  void Run(); // once
  int GetNumberOfBodies() const;
  VEXBody** GetResult(); // an array of malloc, the caller's; null without result
  VEXListPtrVEXBody GetResult2();

private:
  struct State;
  std::shared_ptr<State> _state;
};
