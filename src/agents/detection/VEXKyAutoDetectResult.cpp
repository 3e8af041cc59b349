/*
 * Hands out the stored support, as a reference for the caller or as its feature.
 */
#include "VEXKyAutoDetectResult.h"

HRESULT VEXKyAutoDetectResult::GetSupportPath(VEXPathElement*& support) {
  support = VEXPathElement_var(_support).Give();
  return S_OK;
}

VEXISpecObject_var VEXKyAutoDetectResult::GetSupportValue() const { return VEXISpecObject_var(_support); }
