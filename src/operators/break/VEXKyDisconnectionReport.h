#pragma once

#include "VEXBody.h"
#include "VEXKyReport.h"

/// The cutting elements did not divide the body: no for each of them.
class VEXKyDisconnectionReport : public VEXClass<VEXKyDisconnectionReport, VEXKyReport> {
public:
  HRESULT SetInputs(const VEXListPtrVEXBody& cuttings);
  HRESULT SetData(const VEXTopData*);
  HRESULT ComputeReport() override;

private:
  VEXListPtrVEXBody _inputs;
  VEXTopData _data;
};
