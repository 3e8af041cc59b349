/*
 * Turns a kernel failure into a VEXError, keeping lack of memory apart and naming the failure's
 * type when it has no message.
 */
#include "VEXKernelGuard.h"

#include <string>

void VEXThrowKernelFailure(const Standard_Failure& failure) {
  if (failure.IsKind(STANDARD_TYPE(Standard_OutOfMemory)))
    throw VEXError::OutOfMemory();
  const std::string what = failure.GetMessageString() ? failure.GetMessageString() : "";
  throw VEXError(("The geometry kernel refuses: " + (what.empty() ? failure.DynamicType()->Name() : what)).c_str());
}
