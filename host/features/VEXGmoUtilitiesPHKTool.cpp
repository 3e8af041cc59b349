/*
 * Climbs from the part's current feature through its fathers to the first that answers
 * VEXIPHKTool, or to null if there is none.
 */
#include "VEXGmoUtilitiesPHKTool.h"

#include "VEXIPHKTool.h"
#include "VEXPartContainer.h"

VEXISpecObject_var VEXGmoUtilitiesPHKTool::GetCurrentPHKTool(const VEXIContainer_var& container, int, int, int) {
  const auto* features = container ? dynamic_cast<const VEXPartContainer*>(container->GetImpl()) : nullptr;
  VEXISpecObject_var at = features ? features->current : VEXISpecObject_var();
  while (at && !VEXIPHKTool_var(at))
    at = VEXISpecObject_var::Take(at->GetFather());
  return at;
}
