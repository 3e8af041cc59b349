#pragma once

#include "VEXBody.h"
#include "VEXKyReport.h"

/// Which cutting elements took part in a break: those that something in the journal comes from.
class VEXKyProjectionReport : public VEXClass<VEXKyProjectionReport, VEXKyReport> {
public:
  HRESULT SetInputs(const VEXListPtrVEXBody& cuttings);
  HRESULT SetData(const VEXTopData*);
  HRESULT ComputeReport() override; // always E_FAIL

private:
  VEXListPtrVEXBody _inputs;
  VEXTopData _data;
};
