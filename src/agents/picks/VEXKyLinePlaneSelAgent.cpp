/*
 * Lets a path through only if its feature converts to a plane or a line; otherwise the answer is
 * null.
 */
#include "VEXKyLinePlaneSelAgent.h"

#include "VEXLine.h"
#include "VEXPlane.h"

VEXPathElement* VEXKyLinePlaneSelAgent::CheckPath(VEXPathElement* path, int) {
  return DecodeSpec(VEXISpecObject_var(path)) ? VEXPathElement_var(path).Give() : nullptr;
}

int VEXKyLinePlaneSelAgent::DecodeSpec(VEXISpecObject* feature) {
  return VEXVar<VEXPlane>(feature) || VEXVar<VEXLine>(feature);
}
