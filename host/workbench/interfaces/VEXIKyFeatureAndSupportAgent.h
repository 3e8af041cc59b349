/*
 * Declares how the elements of an agent are read and preset, one at a time or as a set, and a
 * template that forwards these calls to the object it wraps. Results come back through reference
 * parameters and success through the HRESULT, which the template hands on untouched.
 */
#pragma once

#include "VEXFillDictionary.h"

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

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyFeatureAndSupportAgent : public VEXTIE<VEXIKyFeatureAndSupportAgent, Class> {
public:
  using VEXTIE<VEXIKyFeatureAndSupportAgent, Class>::VEXTIE;
  // The pointer is passed by reference, so what the wrapped agent writes lands straight in the
  // caller's variable; the wrapper itself neither copies the path nor counts a reference.
  HRESULT GetAgentValue(VEXPathElement*& path) override { return this->Self()->GetAgentValue(path); }
  HRESULT GetAgentListOfValues(VEXSO*& set) override { return this->Self()->GetAgentListOfValues(set); }
  HRESULT SetAgentValueToSelect(VEXPathElement* path, int valued) override {
    return this->Self()->SetAgentValueToSelect(path, valued);
  }
  HRESULT SetAgentListOfValuesToSelect(VEXSO* set, int valued) override {
    return this->Self()->SetAgentListOfValuesToSelect(set, valued);
  }
  HRESULT SetAgentFilter(const VEXBaseUnknown_var& filter) override { return this->Self()->SetAgentFilter(filter); }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKyFeatureAndSupportAgent(object); }
};
