/*
 * Forwards to CleanDependancies and answers S_OK whatever that call did.
 */
#include "VEXKySetOfCPs.h"

HRESULT VEXKySetOfCPs::CleanDependencies() {
  CleanDependancies();
  return S_OK;
}
