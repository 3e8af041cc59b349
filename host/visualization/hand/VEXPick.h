#pragma once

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

/// Beside a border or a corner of a body: the face that people see there. Null when something else is the best pick.
const VEXPick* VEXFindFaceBesideBorder(const std::vector<VEXPick>&);
