#pragma once

#include "VEXFeatureAgent.h"

/// Waits for something of the edited part.
class VEXMmuIntraPartAgent : public VEXClass<VEXMmuIntraPartAgent, VEXFeatureAgent> {
public:
  using VEXClass::VEXClass;
};
using VEXMmuIntraPartAgent_var = VEXVar<VEXMmuIntraPartAgent>;
