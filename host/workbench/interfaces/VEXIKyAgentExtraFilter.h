#pragma once

#include "VEXClass.h"

class VEXPathElement;

/// Lets the owner of an agent change what is picked: before and after its supports are looked for.
class VEXIKyAgentExtraFilter : public VEXClass<VEXIKyAgentExtraFilter, VEXBaseUnknown> {
public:
  virtual HRESULT FilterPicked(VEXPathElement* picked, VEXPathElement*& instead) = 0;
  virtual HRESULT FilterWrapped(VEXPathElement* withSupports, VEXPathElement*& instead) = 0;
};
using VEXIKyAgentExtraFilter_var = VEXVar<VEXIKyAgentExtraFilter>;
