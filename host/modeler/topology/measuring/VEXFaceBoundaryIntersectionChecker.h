#pragma once

#include "VEXTopOperator.h"

/// Whether a border of a face crosses itself or another one of that face.
class VEXFaceBoundaryIntersectionChecker : public VEXTopOperator {
public:
  explicit VEXFaceBoundaryIntersectionChecker(VEXBody* body) : VEXTopOperator(body->GetHome(), nullptr), _body(body) {}
  int Run() override;
  int GetLogicalResult() const { return _crosses; }

private:
  VEXBody_var _body;
  int _crosses = 0;
};

VEXFaceBoundaryIntersectionChecker* VEXCreateFaceBoundaryIntersectionChecker(VEXBody*); // waits for Run
