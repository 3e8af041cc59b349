#pragma once

#include "VEX3DBagRep.h"

/// A member of an interactive set whose reps stand in one bag.
class VEXIKyRepsContainer : public VEXClass<VEXIKyRepsContainer, VEXBaseUnknown> {
public:
  virtual VEX3DBagRep* GetBagRep() = 0; // null possible
  virtual void SetBagRep(VEX3DBagRep*) = 0;
};
using VEXIKyRepsContainer_var = VEXVar<VEXIKyRepsContainer>;
