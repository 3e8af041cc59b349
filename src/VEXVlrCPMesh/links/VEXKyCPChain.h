#pragma once

#include <vector>

#include "VEXKyCPJoint.h"
#include "VEXRawColl.h"

/// The way of a mesh line through linked meshes. Where it runs along a joint, it has a twin in the mesh beyond.
class VEXKyCPChain {
public:
  struct Stretch { // the way through one mesh
    int mesh = -1;
    VEXKyCPLine line;
    int from = 0, to = 0; // its places, seen from the mesh under the hand
    explicit operator bool() const { return mesh > 0; }
  };
  struct Station {
    Stretch own, twin;
  };

  /// The meshes in their order along the line, and those of the twins, -1 where there is none.
  VEXKyCPChain(const VEXKyCPGrids&, const VEXListPtrVEXKyCPMeshLinks&, const VEXRawCollint& meshes,
               const VEXRawCollint& twins, int mesh, const VEXKyCPLine&);

  const std::vector<Station>& GetStations() const { return _stations; }
  int GetStart() const { return _start; } // the station of the mesh under the hand, -1 when it has none

private:
  Stretch Carry(const Stretch& from, int mesh) const;
  void Walk(int step, Station at);

  const VEXKyCPGrids& _grids;
  VEXKyCPJoints _joints;
  std::vector<Station> _stations;
  int _start;
};
