#include "VEXPick.h"

#include <algorithm>

#include "VEXSurfacicRep.h"

VEXBaseUnknown* VEXPick::GetObject() const {
  for (auto rep = reps.rbegin(); rep != reps.rend(); ++rep)
    if (VEXBaseUnknown* object = (*rep)->GetId().GetObject())
      return object;
  return nullptr;
}

const VEXPick* VEXFindFaceBesideBorder(const std::vector<VEXPick>& picks) {
  const auto best = std::find_if(picks.begin(), picks.end(), [](const VEXPick& pick) { return pick.GetObject(); });
  const auto* body = best == picks.end() ? nullptr : dynamic_cast<const VEXSurfacicRep*>(best->reps.back());
  if (!body || !body->GeomNumberOfFaces() || best->kind == VEXSurfacicRep::Face)
    return nullptr;
  const auto face = std::find_if(
      best, picks.end(), [](const VEXPick& pick) { return pick.kind == VEXSurfacicRep::Face && pick.GetObject(); });
  return face == picks.end() ? nullptr : &*face;
}
