/*
 * Judges a feature by whether it still has a container and a path by the feature it yields. A path
 * that yields no feature counts as there, a null path does not.
 */
#include "VEXKyStillThere.h"

bool VEXKyIsFeatureStillThere(const VEXISpecObject_var& feature) { return feature && feature->GetContainer(); }

bool VEXKyIsStillThere(VEXPathElement* path) {
  const VEXISpecObject_var feature(path);
  return path && (!feature || VEXKyIsFeatureStillThere(feature));
}

VEXSO_var VEXKyWhatIsStillThere(const VEXSO_var& paths) {
  const auto left = VEXSO_var::Take(new VEXSO);
  if (paths)
    for (const VEXPathElement_var& path : paths->GetElements())
      if (VEXKyIsStillThere(path))
        left->AddElement(path);
  return left->GetSize() ? left : VEXSO_var();
}
