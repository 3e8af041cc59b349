/*
 * Makes the out-of-memory error by replacing the default E_FAIL result.
 */
#include "VEXError.h"

VEXError VEXError::OutOfMemory() {
  VEXError error("Out of memory");
  error._result = E_OUTOFMEMORY;
  return error;
}
