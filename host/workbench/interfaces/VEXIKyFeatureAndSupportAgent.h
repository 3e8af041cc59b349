#pragma once

#include "VEXClass.h"

class VEXPathElement;
class VEXSO;

/// An agent that acquires elements together with what carries them.
class VEXIKyFeatureAndSupportAgent : public VEXClass<VEXIKyFeatureAndSupportAgent, VEXBaseUnknown> {
public:
  virtual HRESULT GetAgentValue(VEXPathElement*&) = 0;
  virtual HRESULT GetAgentListOfValues(VEXSO*&) = 0;
  virtual HRESULT SetAgentValueToSelect(VEXPathElement*, int valued) = 0;
  virtual HRESULT SetAgentListOfValuesToSelect(VEXSO*, int valued) = 0;
  virtual HRESULT SetAgentFilter(const VEXBaseUnknown_var&) = 0;
};
using VEXIKyFeatureAndSupportAgent_var = VEXVar<VEXIKyFeatureAndSupportAgent>;
