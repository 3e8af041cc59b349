#pragma once

#include "VEXTopologicalOperator.h"

/// An operator whose result is its own until somebody takes it: else the next run or its end removes the body.
template <class Operator> class VEXKyOwnResult : public Operator {
public:
  VEXKyOwnResult(VEXGeoFactory* factory, VEXTopData* data)
      : Operator(factory, data), _factory(factory), _hasContext(factory && data) {}
  ~VEXKyOwnResult() override { DropResult(); }

  using Operator::GetResult;
  VEXBody* GetResult(VEXHDKJournalList* journal) override {
    _isTaken = true;
    return Operator::GetResult(journal);
  }

protected:
  void DropResult() {
    if (this->Result() && !_isTaken)
      VEXTopologicalOperator(_factory, this->GetTopData()).RemoveBody(this->Result());
    this->SetResult(nullptr);
    _isTaken = false;
  }
  bool HasContext() const { return _hasContext; }

private:
  VEXGeoFactory_var _factory; // lives as long as the operator
  bool _hasContext, _isTaken = false;
};
