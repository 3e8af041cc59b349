#pragma once

#include "VEXKyCuttingReport.h"

/// The cutting elements did not divide the body: no for each of them.
class VEXKyDisconnectionReport : public VEXKyCuttingReport<VEXKyDisconnectionReport> {
public:
  HRESULT ComputeReport() override;
};
