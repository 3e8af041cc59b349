/*
 * Collects reports in the order they are added, refuses null, and hands them out by index.
 */
#include "VEXKyReportStack.h"

HRESULT VEXKyReportStack::Add(const VEXBaseUnknown* report) {
  if (!report)
    return E_FAIL;
  _reports.Append(const_cast<VEXBaseUnknown*>(report));
  return S_OK;
}

HRESULT VEXKyReportStack::GetReport(int i, VEXBaseUnknown*& report) const {
  report = VEXBaseUnknown_var(_reports[i]).Give();
  return report ? S_OK : E_FAIL;
}
