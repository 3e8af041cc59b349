#pragma once

#include "VEXClass.h"

class VEX3DBagRep;

/// Has a bag for what others show.
class VEXIKyRepsContainer : public VEXClass<VEXIKyRepsContainer, VEXBaseUnknown> {
public:
  virtual VEX3DBagRep* GetBagRep() = 0; // null possible
  virtual void SetBagRep(VEX3DBagRep*) = 0;
};
using VEXIKyRepsContainer_var = VEXVar<VEXIKyRepsContainer>;
