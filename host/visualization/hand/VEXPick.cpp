#include "VEXPick.h"

#include "VEXRep.h"

VEXBaseUnknown* VEXPick::GetObject() const {
  for (auto rep = reps.rbegin(); rep != reps.rend(); ++rep)
    if (VEXBaseUnknown* object = (*rep)->GetId().GetObject())
      return object;
  return nullptr;
}
