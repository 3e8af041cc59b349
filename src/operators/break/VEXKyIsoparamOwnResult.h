#pragma once

#include "VEXKyOwnResult.h"

/// What the operators for lines of constant parameter have in common: direction, mode, and a result that is theirs
/// until somebody takes it.
template <class Operator> class VEXKyIsoparamOwnResult : public VEXKyOwnResult<Operator> {
public:
  using VEXKyOwnResult<Operator>::VEXKyOwnResult;

  HRESULT SetDirection(const VEXMathDirection& direction) override {
    _direction = direction;
    return S_OK;
  }
  HRESULT SetTransverseMode(const unsigned char& mode) override {
    _isTransverse = mode != 0;
    return S_OK;
  }

protected:
  const VEXMathVector& GetDirection() const { return _direction; }
  bool IsTransverse() const { return _isTransverse; }

private:
  bool _isTransverse = false;
  VEXMathDirection _direction;
};
