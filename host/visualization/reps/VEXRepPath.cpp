/*
 * Starts the walk just below the lowest rep with a manipulator, else at the root.
 */
#include "VEXRepPath.h"

#include "VEXRep.h"

VEXRepPath::VEXRepPath(std::vector<VEXRep*> reps) : _reps(std::move(reps)) {
  for (std::size_t i = _reps.size(); i-- > 0;)
    if (_reps[i]->GetManipulator()) {
      _next = i + 1;
      return;
    }
}
