/*
 * Follows a mesh line from the mesh under the hand through the linked meshes on both sides. The
 * constructor sets up one station for each mesh and fills in the start, then Walk goes out once
 * each way, and Carry takes a stretch over a joint into the next mesh.
 */
#include "VEXKyCPChain.h"

#include <utility>

VEXKyCPChain::VEXKyCPChain(const VEXKyCPGrids& grids, const VEXListPtrVEXKyCPMeshLinks& links,
                           const VEXRawCollint& meshes, const VEXRawCollint& twins, int mesh, const VEXKyCPLine& line)
    : _grids(grids), _joints(grids, links), _start(meshes.Locate(mesh) - 1) {
  for (int i = 1; i <= meshes.Size(); ++i) {
    Station station;
    station.own.mesh = meshes[i];
    station.twin.mesh = i <= twins.Size() ? twins[i] : -1;
    _stations.push_back(station);
  }
  if (_start < 0)
    return;
  const int last = line.GetLength(grids[mesh]) - 1;
  // Backwards comes first, so the start station is left with its way from 0 to last.
  for (const int step : {-1, 1}) {
    Station& start = _stations[_start];
    start.own = {mesh, line, step < 0 ? last : 0, step < 0 ? 0 : last};
    start.twin = Carry(start.own, start.twin ? start.twin.mesh : twins[_start + 1]);
    Walk(step, start);
  }
}

/// Into a mesh that the line enters, or that has it as its border, too.
VEXKyCPChain::Stretch VEXKyCPChain::Carry(const Stretch& from, int mesh) const {
  const VEXKyCPJoint joint = from ? _joints.Between(from.mesh, mesh) : VEXKyCPJoint();
  if (!joint)
    return {};
  // The line runs along the joint, so it becomes the other mesh's border, with its places turned
  // round where the orientation is negative.
  if (joint.own.direction == from.line.direction)
    return {mesh, joint.other, joint.GetOtherPlace(from.from), joint.GetOtherPlace(from.to)};
  const int last = VEXKyCPLine::GetNumber(_grids[mesh], joint.other.direction) - 1;
  // The line crosses the joint and leaves at the opposite border: a mesh with 5 columns that is
  // entered by column 4 is passed from 4 to 0.
  return {mesh, joint.Continue(from.line.index), joint.other.index, last - joint.other.index};
}

void VEXKyCPChain::Walk(int step, Station at) {
  for (int i = _start + step; i >= 0 && i < static_cast<int>(_stations.size()); i += step) {
    const auto [own, twin] = std::pair(_stations[i].own.mesh, _stations[i].twin.mesh);
    Station next{Carry(at.own, own), Carry(at.twin, twin)};
    // Either side can be picked up again from the other. Where both are missing, the later
    // stations of this walk become empty, too.
    if (!next.own)
      next.own = Carry(next.twin, own);
    if (!next.twin)
      next.twin = Carry(next.own, twin);
    at = _stations[i] = next;
  }
}
