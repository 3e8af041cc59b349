/*
 * Turns the value stored for an input into an HRESULT, zero being the no.
 */
#include "VEXKyReport.h"

HRESULT VEXKyReport::GetReport(int input) { return _values[input] != 0 ? S_OK : E_FAIL; }
