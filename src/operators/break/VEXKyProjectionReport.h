#pragma once

#include "VEXKyCuttingReport.h"

/// Which cutting elements took part in a break: those that something in the journal comes from.
class VEXKyProjectionReport : public VEXKyCuttingReport<VEXKyProjectionReport> {
public:
  HRESULT ComputeReport() override; // always E_FAIL
};
