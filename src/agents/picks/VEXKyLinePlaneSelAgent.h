#pragma once

#include "VEXISpecObject.h"
#include "VEXPathElementAgent.h"

/// Takes features that are lines or planes.
class VEXKyLinePlaneSelAgent : public VEXPathElementAgent {
public:
  explicit VEXKyLinePlaneSelAgent(const VEXString& name)
      : VEXPathElementAgent(name, VEXISpecObject::ClassName(), 0x801000) {}
  VEXPathElement* CheckPath(VEXPathElement*, int mode) override;
  int DecodeSpec(VEXISpecObject*); // 1: a line or a plane
};
using VEXKyLinePlaneSelAgent_var = VEXVar<VEXKyLinePlaneSelAgent>;
