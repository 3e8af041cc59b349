#pragma once

#include <span>
#include <vector>

#include "VEXBaseUnknown.h"
#include "VEXMathPoint.h"

class VEXRep;

/// Something under the pointer.
struct VEXPick {
  std::vector<VEXRep*> reps; // from the root to the one hit
  VEXBaseUnknown_var object; // the model object of the primitive; null possible
  int kind = 0, index = 0;   // in a surfacic rep; -1 = a face
  VEXMathPoint point;        // in the scene
  double depth = 0;          // from the eye

  VEXBaseUnknown* GetObject() const; // the object of the model to which the reps lead; null possible
};

/// What people mean when nobody wants the best pick, a cell of a body: the best one of another kind there (corner,
/// border or face) that no face hides. The kinds refused so far are noted and left out. Null when there is none.
const VEXPick* VEXFindNextMeant(std::span<const VEXPick>, unsigned& refused);
