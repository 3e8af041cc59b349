#pragma once

#include <vector>

#include "VEXKyCPTrapSelection.h"
#include "VEXKyEditedMeshes.h"

class VEXKySetOfCPs;

/// The part that a set of control points has in the selection by a rectangle: its meshes lend their points, and take
/// over what was caught.
class VEXKyCPTraps {
public:
  VEXKyCPTraps(VEXKySetOfCPs& owner, VEXKyEditedMeshes& edited) : _owner(owner), _edited(edited) {}

  bool Open(); // false: it was
  void Close();
  bool IsOpen() const { return _shared != nullptr; }
  HRESULT Lend(int position); // -1: all
  void TakeBack();            // all that was lent
  void TakeCaught();

private:
  VEXKySetOfCPs& _owner;
  VEXKyEditedMeshes& _edited;
  VEXVar<VEXKyCPTrapSelection> _shared;
  std::vector<int> _callbacks;
};
