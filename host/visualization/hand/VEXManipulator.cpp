/*
 * Ties a manipulator to its reps and finds it again from the path of a hit, searching from the hit
 * rep back to the root.
 */
#include "VEXManipulator.h"

#include "VEXRep.h"

VEXManipulator::VEXManipulator(VEXCommand* father, const VEXString& name, VEXRep* rep) : VEXClass(father, name) {
  AddRepToManipulate(rep);
}

void VEXManipulator::RequestDelayedDestruction() {
  // Cleared first, so that no rep leads here while the destruction is pending.
  _reps.Clear();
  VEXVueSender::RequestDelayedDestruction();
}

VEXManipulator* VEXManipulator::Find(const std::vector<VEXRep*>& fromRoot) {
  for (auto rep = fromRoot.rbegin(); rep != fromRoot.rend(); ++rep)
    if (VEXManipulator* manipulator = (*rep)->GetManipulator())
      return manipulator;
  return nullptr;
}
