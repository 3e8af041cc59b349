#pragma once

#include "VEXPathElementAgent.h"

/// Takes a feature to be edited, unless the feature forbids it.
class VEXKyFeatureEditionAgent : public VEXPathElementAgent {
public:
  explicit VEXKyFeatureEditionAgent(const VEXString& name) : VEXPathElementAgent(name, nullptr, 0x2001010) {}
  VEXPathElement* CheckPath(VEXPathElement*, int mode) override;
};
using VEXKyFeatureEditionAgent_var = VEXVar<VEXKyFeatureEditionAgent>;
