#include "VEXFeatureAgent.h"

#include "VEXFeaturePath.h"
#include "VEXIFeaturize.h"
#include "VEXIPathAccess.h"
#include "VEXISpecObject.h"

VEXPathElement* VEXFeatureAgent::ProcessPath(VEXPathElement* path, int mode) {
  if (!path || (path->GetSize() == 1 && !VEXISpecObject_var(path->GetElement(1))))
    return VEXPathElementAgent::ProcessPath(path, mode);
  const bool featurizes = _featurizationMode && !(_featurizationMode & MfNoFeaturization);
  const auto way = featurizes ? VEXPathElement_var::Take(FeaturizedElement(path)) : VEXPathElement_var(path);
  if (!way)
    return nullptr;
  if (auto* picked = dynamic_cast<VEXGraphicPathElement*>(static_cast<VEXPathElement*>(way)))
    return new VEXFeatureGraphicPath(*picked, 0, {}, 0, 0);
  return new VEXFeaturePath(*way, 0, {}, 0, 0);
}

VEXPathElement* VEXFeatureAgent::FeaturizedElement(VEXPathElement* path) {
  const VEXIFeaturize_var part = path ? path->GetElement(path->GetSize()) : nullptr;
  if (!part)
    return VEXPathElement_var(path).Give();
  const VEXIPathAccess_var feature = part->Featurize(static_cast<int>(_featurizationMode));
  auto way = VEXPathElement_var::Take(feature ? feature->GetPath() : nullptr);
  if (way && dynamic_cast<VEXGraphicPathElement*>(path))
    return new VEXGraphicPathElement(*way, path->Search(VEXGraphicElementIntersection::ClassId()));
  return way.Give();
}
