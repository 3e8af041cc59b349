#pragma once

#include "VEXMathPoint.h"
#include "VEXPathElementAgent.h"

/// Takes anything and tells where it was picked.
class VEXKyPathAndPointAgent : public VEXPathElementAgent {
public:
  explicit VEXKyPathAndPointAgent(const VEXString& name) : VEXPathElementAgent(name) {}
  unsigned char Get3DPosition(VEXPathElement*, VEXMathPoint&); // in the edited part; 0: the path comes from no view
};
using VEXKyPathAndPointAgent_var = VEXVar<VEXKyPathAndPointAgent>;
