#pragma once

#include "VEXClass.h"

class VEX3DRep;
class VEXBody;

/// Makes what shows a body segment by segment.
class VEXIKy3DRepFactory : public VEXClass<VEXIKy3DRepFactory, VEXBaseUnknown> {
public:
  virtual HRESULT Create3DRepOnBody(VEX3DRep*&, const VEXBody*, int, int, unsigned char, unsigned char) = 0;
};
using VEXIKy3DRepFactory_var = VEXVar<VEXIKy3DRepFactory>;
