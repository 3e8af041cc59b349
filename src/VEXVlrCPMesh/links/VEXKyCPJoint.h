#pragma once

#include "VEXKyCPLine.h"
#include "VEXKyCPMeshLinks.h"
#include "VEXKyCPPerMesh.h"

using VEXKyCPGrids = VEXKyCPPerMesh<VEXMathGridOfPoints>;

/// Where a border of one mesh meets that of another.
struct VEXKyCPJoint {
  int mesh = -1; // the other one; -1: it meets none
  VEXKyCPLine own, other;
  int orientation = 1, length = 0;

  explicit operator bool() const { return mesh > 0; }
  int GetOtherPlace(int place) const { return orientation < 0 ? length - 1 - place : place; }
  /// The line of the other mesh that goes on from this place.
  VEXKyCPLine Continue(int place) const { return {3 - other.direction, GetOtherPlace(place)}; }
};

/// The joints of many meshes, by their links. One that a mesh has outgrown since is none.
class VEXKyCPJoints {
public:
  VEXKyCPJoints(const VEXKyCPGrids& grids, const VEXListPtrVEXKyCPMeshLinks& links) : _grids(grids), _links(links) {}

  VEXKyCPJoint At(int mesh, const VEXKyCPLine& border) const {
    VEXKyCPJoint joint;
    joint.own = border;
    if (const VEXKyCPMeshLinks* links = FindLinks(mesh))
      links->GetLink(border.direction, border.index, joint.mesh, joint.other.direction, joint.other.index,
                     joint.orientation);
    return Check(mesh, joint);
  }
  VEXKyCPJoint Between(int mesh, int other) const {
    VEXKyCPJoint joint;
    if (const VEXKyCPMeshLinks* links = other > 0 ? FindLinks(mesh) : nullptr)
      links->GetLinkToMesh(other, joint.own.direction, joint.own.index, joint.mesh, joint.other.direction,
                           joint.other.index, joint.orientation);
    return Check(mesh, joint);
  }

private:
  const VEXKyCPMeshLinks* FindLinks(int mesh) const {
    for (const VEXKyCPMeshLinks* links : _links)
      if (links && links->GetMeshIndex() == mesh)
        return links;
    return nullptr;
  }
  VEXKyCPJoint Check(int mesh, VEXKyCPJoint joint) const {
    if (!_grids.Has(mesh) || !_grids.Has(joint.mesh) || !joint.own.IsIn(_grids[mesh]) ||
        !joint.other.IsIn(_grids[joint.mesh]))
      return {};
    joint.length = joint.own.GetLength(_grids[mesh]);
    return joint.length == joint.other.GetLength(_grids[joint.mesh]) ? joint : VEXKyCPJoint();
  }

  const VEXKyCPGrids& _grids;
  const VEXListPtrVEXKyCPMeshLinks& _links;
};

/// Whose place a point takes that meshes share. Held borders, and meshes that stay behind, keep it where the least
/// moved one leads.
enum VEXKyJointLead { VEXKyLeastMovedLeads, VEXKyMostMovedLeads, VEXKyAllMovedLead };

void VEXKyCloseJoints(VEXKyCPGrids&, const VEXKyCPGrids& before, const VEXListPtrVEXKyCPMeshLinks&, double resolution,
                      VEXKyJointLead = VEXKyLeastMovedLeads);
