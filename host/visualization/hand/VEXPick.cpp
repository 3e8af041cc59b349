/*
 * Finds the model object behind a pick and chooses another cell when the best one is not wanted.
 */
#include "VEXPick.h"

#include <algorithm>

#include "VEXSurfacicRep.h"

namespace {
enum CellKind { Corners = 1, Borders = 2, Faces = 4 };
CellKind KindOf(const VEXPick& pick) {
  return pick.kind == VEXSurfacicRep::Face ? Faces : pick.kind == VEXSurfacicRep::Point ? Corners : Borders;
}
} // namespace

VEXBaseUnknown* VEXPick::GetObject() const {
  for (auto rep = reps.rbegin(); rep != reps.rend(); ++rep)
    if (VEXBaseUnknown* object = (*rep)->GetId().GetObject())
      return object;
  return nullptr;
}

const VEXPick* VEXFindNextMeant(std::span<const VEXPick> picks, unsigned& refused) {
  const auto best = std::find_if(picks.begin(), picks.end(), [](const VEXPick& pick) { return pick.GetObject(); });
  const auto* body = best == picks.end() ? nullptr : dynamic_cast<const VEXSurfacicRep*>(best->reps.back());
  if (!body)
    return nullptr;
  // The caller keeps this mask between calls. For a border, a corner and a face of a body that has
  // all three, the first call notes 2 and gives the corner; the next, starting there, has 3 and
  // gives the face; the last has 7 and gives null.
  refused |= KindOf(*best);
  const auto wall = std::find_if(best, picks.end(), [](const VEXPick& pick) { return KindOf(pick) == Faces; });
  // The first face is itself still a candidate, hence the + 1; what lies behind it is not.
  const auto end = wall == picks.end() ? wall : wall + 1;
  const auto next = std::find_if(best, end, [&](const VEXPick& pick) {
    return !(refused & KindOf(pick)) && body->GeomNumberOfElt(pick.kind) && pick.GetObject();
  });
  return next == end ? nullptr : &*next;
}
