#pragma once

#include "VEXClass.h"
#include "VEXRawColl.h"

/// One question about a break, answered for each input. A yes is S_OK, a no and what was never computed E_FAIL.
class VEXKyReport : public VEXClass<VEXKyReport, VEXBaseUnknown> {
public:
  virtual HRESULT ComputeReport() = 0; // whatever it returns: the answers stand afterwards
  virtual HRESULT GetReport(int input);

protected:
  VEXRawCollint _values;
};
