#pragma once

#include "VEXClass.h"

/// The reports about one body that was to be broken.
class VEXKyReportStack : public VEXClass<VEXKyReportStack, VEXBaseUnknown> {
public:
  HRESULT Add(const VEXBaseUnknown*);
  int GetNbReports() const { return _reports.Size(); }
  HRESULT GetReport(int i, VEXBaseUnknown*&) const; // with a reference

private:
  VEXListValVEXBaseUnknown_var _reports;
};
