/*
 * Answers 0 for each cutting element; without any it fails.
 */
#include "VEXKyDisconnectionReport.h"

HRESULT VEXKyDisconnectionReport::ComputeReport() {
  for (int i = 1; i <= _inputs.Size(); ++i)
    _values.Append(0);
  return _inputs.Size() > 0 ? S_OK : E_FAIL;
}
