#include "VEXKyDisconnectionReport.h"

HRESULT VEXKyDisconnectionReport::SetInputs(const VEXListPtrVEXBody& cuttings) {
  _inputs = cuttings;
  return S_OK;
}

HRESULT VEXKyDisconnectionReport::SetData(const VEXTopData* data) {
  _data = data ? *data : VEXTopData();
  return S_OK;
}

HRESULT VEXKyDisconnectionReport::ComputeReport() {
  for (int i = 1; i <= _inputs.Size(); ++i)
    _values.Append(0);
  return _inputs.Size() > 0 ? S_OK : E_FAIL;
}
