/*
 * Lists its own reps beside the bag's children, so that Clean destroys only those and indices
 * follow the order of adding.
 */
#include "VEXKyLocalRep.h"

#include <algorithm>

int VEXKyLocalRep::GetIndex(const VEXRep* rep) const {
  const auto found = std::find(_own.begin(), _own.end(), rep);
  return found == _own.end() ? -1 : static_cast<int>(found - _own.begin());
}

void VEXKyLocalRep::AddOwn(VEXRep* rep) {
  _own.emplace_back(rep);
  AddChild(rep);
}

void VEXKyLocalRep::Clean() {
  for (VEXRep* rep : _own)
    rep->Destroy();
  _own.clear();
}
