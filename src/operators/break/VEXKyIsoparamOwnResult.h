#pragma once

#include "VEXTopologicalOperator.h"

/// What the operators for lines of constant parameter have in common: direction, mode, and a result that is theirs
/// until somebody takes it.
template <class Operator> class VEXKyIsoparamOwnResult : public Operator {
public:
  VEXKyIsoparamOwnResult(VEXGeoFactory* factory, VEXTopData* data)
      : Operator(factory, data), _factory(factory), _hasContext(factory && data) {}
  ~VEXKyIsoparamOwnResult() override { DropResult(); }

  HRESULT SetDirection(const VEXMathDirection& direction) override {
    _direction = direction;
    return S_OK;
  }
  HRESULT SetTransverseMode(const unsigned char& mode) override {
    _isTransverse = mode != 0;
    return S_OK;
  }
  VEXBody* GetResult() override {
    _isTaken = true;
    return this->Result();
  }

protected:
  void DropResult() {
    if (this->Result() && !_isTaken)
      VEXTopologicalOperator(_factory, this->GetTopData()).RemoveBody(this->Result());
    this->SetResult(nullptr);
    _isTaken = false;
  }
  bool HasContext() const { return _hasContext; }
  const VEXMathVector& GetDirection() const { return _direction; }
  bool IsTransverse() const { return _isTransverse; }

private:
  VEXGeoFactory_var _factory; // lives as long as the operator
  bool _hasContext, _isTransverse = false, _isTaken = false;
  VEXMathDirection _direction;
};
