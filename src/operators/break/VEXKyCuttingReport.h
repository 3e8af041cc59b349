#pragma once

#include "VEXBody.h"
#include "VEXKyReport.h"

/// A report with an answer for each cutting element.
template <class Self> class VEXKyCuttingReport : public VEXClass<Self, VEXKyReport> {
public:
  HRESULT SetInputs(const VEXListPtrVEXBody& cuttings) {
    _inputs = cuttings;
    return S_OK;
  }
  HRESULT SetData(const VEXTopData* data) {
    _data = data ? *data : VEXTopData();
    return S_OK;
  }

protected:
  VEXListPtrVEXBody _inputs;
  VEXTopData _data;
};
