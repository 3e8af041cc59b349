/*
 * Tells a feature made for a pick by its cells, its container and its lack of a father, and
 * removes it if unused.
 */
#include "VEXKyMadeForPicks.h"

#include <memory>

#include "LifeCycleObject.h"
#include "VEXIMfBRep.h"
#include "VEXISpecAttrAccess.h"

namespace {

bool IsUsed(const VEXISpecObject_var& feature) {
  const VEXISpecAttrAccess_var attributes(feature);
  // The list is owned here. Without access to attributes the feature counts as unused.
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> users(
      attributes ? attributes->GetPointingObjects(VEXISpecObject::ClassName()) : nullptr);
  return users && users->Size();
}

} // namespace

bool VEXKyIsMadeForPick(const VEXISpecObject_var& feature) {
  return VEXIMfBRep_var(feature) && feature->GetContainer() && !VEXISpecObject_var::Take(feature->GetFather());
}

void VEXKyEndMadeForPick(const VEXISpecObject_var& feature) {
  if (VEXKyIsMadeForPick(feature) && !IsUsed(feature))
    LifeCycleObject_var(feature)->remove();
}
