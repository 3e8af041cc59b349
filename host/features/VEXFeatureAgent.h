#pragma once

#include "VEXPathElementAgent.h"

/// Waits for a feature, or a sub-element of one.
class VEXFeatureAgent : public VEXClass<VEXFeatureAgent, VEXPathElementAgent> {
public:
  using VEXClass::VEXClass;
  /// A feature path, from a view with the picked point. What is no feature and stands alone comes back as it is.
  VEXPathElement* ProcessPath(VEXPathElement*, int mode) override;
};
