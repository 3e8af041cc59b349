/*
 * Brings points together again that meshes shared before a move and that the move has parted.
 * Where two points of a joint lay within the resolution in the grids before but no longer do, one
 * takes the place of the other, as the lead decides. Both sets of grids must match mesh for mesh,
 * since the same places are read in each.
 */
#include "VEXKyCPSeams.h"

void VEXKyCloseJoints(VEXKyCPGrids& grids, const VEXKyCPGrids& before, const VEXListPtrVEXKyCPMeshLinks& links,
                      double resolution, VEXKyJointLead lead) {
  const VEXKyCPJoints joints(grids, links);
  const auto close = [&](int mesh, const VEXKyCPLine& border) {
    const VEXKyCPJoint joint = joints.At(mesh, border);
    bool hasClosed = false;
    for (int place = 0; place < joint.length; ++place) {
      const int beyond = joint.GetOtherPlace(place);
      const VEXMathPoint& own = border.At(before[mesh], place);
      const VEXMathPoint& other = joint.other.At(before[joint.mesh], beyond);
      VEXMathPoint& moved = grids[mesh](border.GetRow(place), border.GetColumn(place));
      const VEXMathPoint& otherMoved = joint.other.At(grids[joint.mesh], beyond);
      // If this point went 3 and the other 1, this one follows where the least moved leads;
      // otherwise it is left for the visit from the other side. At equal ways the side visited
      // first follows.
      const double way = moved.DistanceTo(own), otherWay = otherMoved.DistanceTo(other);
      if (own.DistanceTo(other) > resolution || moved.DistanceTo(otherMoved) <= resolution ||
          (lead == VEXKyLeastMovedLeads ? way < otherWay : way > otherWay))
        continue;
      moved = otherMoved;
      hasClosed = true;
    }
    return hasClosed;
  };
  constexpr int mostAroundCorner = 4;
  bool isOpen = true;
  // A point at a corner can belong to several joints, and closing one can open the next, so the
  // rounds go on until nothing changes, but at most 4 times.
  for (int i = 0; isOpen && i < mostAroundCorner; ++i) {
    isOpen = false;
    for (int mesh = 1; mesh <= grids.Size(); ++mesh) {
      for (const VEXKyCPLine& border : VEXKyCPLine::GetBorders(grids[mesh]))
        isOpen |= close(mesh, border);
      isOpen |= VEXKyCloseSeams(grids[mesh], before[mesh], resolution, lead);
    }
  }
}
