#include "VEXKyMadeForPicks.h"

#include <memory>

#include "LifeCycleObject.h"
#include "VEXISpecAttrAccess.h"
#include "VEXMMUIServices.h"

namespace {

bool IsUsed(const VEXISpecObject_var& feature) {
  const VEXISpecAttrAccess_var attributes(feature);
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> users(
      attributes ? attributes->GetPointingObjects(VEXISpecObject::ClassName()) : nullptr);
  return users && users->Size();
}

std::vector<VEXISpecObject_var> GetInputs(const VEXISpecObject_var& feature) {
  std::vector<VEXISpecObject_var> inputs;
  const VEXISpecAttrAccess_var attributes(feature);
  for (VEXISpecAttrKey* key = nullptr; attributes && (key = attributes->NextKey(key));)
    for (int i = 1; i <= attributes->GetListSize(key); ++i)
      inputs.push_back(attributes->GetSpecObject(key, i));
  return inputs;
}

} // namespace

bool VEXKyIsMadeForPick(const VEXISpecObject_var& feature) {
  return feature && feature->GetContainer() && !VEXISpecObject_var::Take(feature->GetFather()) &&
         VEXISpecObject_var(VEXMMUIServices::GetPart(feature)) != feature;
}

void VEXKyEndMadeForPick(const VEXISpecObject_var& feature) {
  const LifeCycleObject_var life(feature);
  if (!life || !VEXKyIsMadeForPick(feature) || IsUsed(feature))
    return;
  const std::vector<VEXISpecObject_var> inputs = GetInputs(feature);
  life->remove();
  for (const VEXISpecObject_var& input : inputs)
    VEXKyEndMadeForPick(input);
}
