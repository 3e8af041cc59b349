#pragma once

#include "VEXPathElementAgent.h"

/// Waits for a feature, or a sub-element of one.
class VEXFeatureAgent : public VEXClass<VEXFeatureAgent, VEXPathElementAgent> {
public:
  using VEXClass::VEXClass;
  /// A feature path, from a view with the picked point. What is no feature and stands alone comes back as it is.
  VEXPathElement* ProcessPath(VEXPathElement*, int mode) override;

  virtual void StoreValue(); // processes what it holds
  // What is at the end of its value, or of another path; no reference added, null possible.
  virtual VEXBaseUnknown* GetElementValue() { return GetElementValue(GetValue()); }
  virtual VEXBaseUnknown* GetElementValue(VEXPathElement*);
  virtual int ElementInContext(VEXPathElement*); // whether it leads into the edited part
  /// A new path that ends in a feature: a sub-element gives way to its feature, or to one that stands for it when it is
  /// a part of that only. Null when its feature is gone.
  virtual VEXPathElement* FeaturizedElement(VEXPathElement*);
  virtual void AgentError() { SetValue(nullptr); } // what was picked can't be used

protected:
  virtual bool Featurizes() const { return false; } // whether sub-elements become features when they are processed
};
