/*
 * Gets the first body of a feature, or null and E_FAIL where there is none. The two functions that
 * return a pointer go through the one that fills a handle and drop its result code, so their
 * callers test for null.
 */
#include <memory>

#include "VEXISpecObject.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXXHContext.h"

HRESULT GetBodyFromSpec(const VEXISpecObject_var& feature, VEXBody_var& body) {
  body = nullptr;
  if (feature)
    VEXXHContext::Run([&] {
      const std::unique_ptr<VEXListValVEXBaseUnknown_var> bodies(feature->GetObjects(VEXBody::ClassName()));
      if (bodies && bodies->Size() > 0)
        body = (*bodies)[1];
    });
  return body ? S_OK : E_FAIL;
}

VEXBody* GetBodyFromSpec(const VEXISpecObject_var& feature) {
  VEXBody_var body;
  GetBodyFromSpec(feature, body);
  return body.Give();
}

VEXBody* FindBodyInSpec(const VEXISpecObject_var& feature) {
  VEXBody_var body;
  GetBodyFromSpec(feature, body);
  return body;
}
