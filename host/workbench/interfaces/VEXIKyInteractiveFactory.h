/*
 * Lets a caller get selection agents and a settings object through one interface, without knowing
 * the classes behind it. A template forwards both calls to the object it wraps and returns that
 * object's HRESULT as it is.
 */
#pragma once

#include "VEXFillDictionary.h"
#include "VEXString.h"

class VEXCallbackManager;
class VEXDialogAgent;

/// Makes selection agents for other libraries of the workbench.
class VEXIKyInteractiveFactory : public VEXClass<VEXIKyInteractiveFactory, VEXBaseUnknown> {
public:
  virtual HRESULT CreateFeatureAndSupportsSelectionAgent(VEXDialogAgent*&, const VEXString& name, unsigned options,
                                                         const char* type, uint64_t behaviour, unsigned long,
                                                         const VEXBaseUnknown_var&, unsigned long) = 0;
  // The caller has to release the manager when it is done with it.
  virtual HRESULT GetVorlineSettings(VEXCallbackManager*&) = 0; // with a reference
};
using VEXIKyInteractiveFactory_var = VEXVar<VEXIKyInteractiveFactory>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyInteractiveFactory : public VEXTIE<VEXIKyInteractiveFactory, Class> {
public:
  using VEXTIE<VEXIKyInteractiveFactory, Class>::VEXTIE;
  // The two words stand on either side of the object and have the same type, so exchanging them
  // would still compile. Their order here has to match both the interface and the wrapped class.
  HRESULT CreateFeatureAndSupportsSelectionAgent(VEXDialogAgent*& agent, const VEXString& name, unsigned options,
                                                 const char* type, uint64_t behaviour, unsigned long word1,
                                                 const VEXBaseUnknown_var& object, unsigned long word2) override {
    return this->Self()->CreateFeatureAndSupportsSelectionAgent(agent, name, options, type, behaviour, word1, object,
                                                                word2);
  }
  HRESULT GetVorlineSettings(VEXCallbackManager*& settings) override {
    return this->Self()->GetVorlineSettings(settings);
  }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKyInteractiveFactory(object); }
};
