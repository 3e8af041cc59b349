#pragma once

#include "VEXClass.h"

class VEXSO;

/// An agent whose selection can be read.
class VEXIKyBaseClassAgent : public VEXClass<VEXIKyBaseClassAgent, VEXBaseUnknown> {
public:
  virtual HRESULT GetSelection(VEXSO*&) = 0; // a new set
  virtual HRESULT GetModifierKey(int&) = 0;  // held at the last pick
};
using VEXIKyBaseClassAgent_var = VEXVar<VEXIKyBaseClassAgent>;
