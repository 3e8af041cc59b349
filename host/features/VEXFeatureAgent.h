#pragma once

#include "VEXPathElementAgent.h"

/// Waits for a feature, or a sub-element of one.
class VEXFeatureAgent : public VEXClass<VEXFeatureAgent, VEXPathElementAgent> {
public:
  using VEXClass::VEXClass;
  /// A feature path, from a view with the picked point. What is no feature and stands alone comes back as it is.
  VEXPathElement* ProcessPath(VEXPathElement*, int mode) override;
  /// With a reference: the path of a feature made of the sub-element where this one ends; any other path as it is.
  virtual VEXPathElement* FeaturizedElement(VEXPathElement*);

protected:
  /// How sub-elements become features: 0 or with MfNoFeaturization not at all.
  unsigned long GetFeaturizationMode() const { return _featurizationMode; }

  unsigned long _featurizationMode = 0;
};
