/*
 * A path without a feature counts as present, a feature without a container as removed.
 */
#include "VEXKyStillThere.h"

#include "VEXISpecObject.h"
#include "VEXPathElement.h"

bool VEXKyIsStillThere(VEXPathElement* path) {
  const VEXISpecObject_var feature(path);
  return path && (!feature || feature->GetContainer());
}
