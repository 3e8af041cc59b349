/*
 * Keeps apart the two curves that an edge has on one surface at a seam, by a list of those passed
 * backwards.
 */
#include "VEXEdgeSides.h"

#include <algorithm>

bool VEXEdgeSides::IsPassedBackwards(const VEXCurve* member) const {
  return std::count(_passedBackwards.begin(), _passedBackwards.end(), member) > 0;
}

// Members are matched by pointer, so a curve put in another's place must be exchanged here to keep
// its mark.
void VEXEdgeSides::Exchange(const VEXCurve* member, const VEXCurve* forOther) {
  std::replace(_passedBackwards.begin(), _passedBackwards.end(), member, forOther);
}

VEXPCurve* VEXEdgeSides::FindCurve(const VEXEdge* edge, const VEXSurface* surface, bool isPassedForwards) {
  std::vector<VEXPCurve*> found;
  const VEXEdgeCurve* curve = edge->GetCurve();
  for (VEXCurve* member = curve ? curve->GetNext() : nullptr; member; member = curve->GetNext(member))
    if (auto* on = dynamic_cast<VEXPCurve*>(member); on && on->GetSurface() == surface)
      found.push_back(on);
  if (found.size() < 2)
    return found.empty() ? nullptr : found[0];
  const VEXEdgeSides& sides = Of(edge);
  // If both or neither of the two are marked, the first counts as passed forwards.
  const bool firstIsBackwards = sides.IsPassedBackwards(found[0]) && !sides.IsPassedBackwards(found[1]);
  // The comparison serves as index: forwards with an unmarked first curve gives 0, backwards gives
  // 1, and a marked first curve swaps them.
  return found[isPassedForwards == firstIsBackwards];
}
