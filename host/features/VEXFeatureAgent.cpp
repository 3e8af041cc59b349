#include "VEXFeatureAgent.h"

#include "VEXFeaturePath.h"
#include "VEXISpecObject.h"

VEXPathElement* VEXFeatureAgent::ProcessPath(VEXPathElement* path, int mode) {
  if (!path || (path->GetSize() == 1 && !VEXISpecObject_var(path->GetElement(1))))
    return VEXPathElementAgent::ProcessPath(path, mode);
  if (auto* picked = dynamic_cast<VEXGraphicPathElement*>(path))
    return new VEXFeatureGraphicPath(*picked, 0, {}, 0, 0);
  return new VEXFeaturePath(*path, 0, {}, 0, 0);
}
