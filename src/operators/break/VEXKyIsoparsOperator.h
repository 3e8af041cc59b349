#pragma once

#include <memory>

#include "VEXBody.h"
#include "VEXTopData.h"

/// The lines of constant parameter through all knots of the faces of a body, as wires on the body: one for each
/// piece. They are the caller's once taken. Copies of the operator share all it has.
class VEXKyIsoparsOperator {
public:
  VEXKyIsoparsOperator(VEXGeoFactory*, VEXTopData*, const VEXBody_var&, int mode);

  void Run(); // once
  VEXListPtrVEXBody GetResult();

private:
  struct State;
  std::shared_ptr<State> _state;
};
