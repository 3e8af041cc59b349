/*
 * Declares the calls that enable, disable, show and hide a handle and clean its dependencies, and
 * a template that forwards them to the object it wraps.
 */
#pragma once

#include "VEXFillDictionary.h"

class VEXCommand;
class VEXNotification;

/// A handle in the 3D view.
class VEXIKyInteractor : public VEXClass<VEXIKyInteractor, VEXBaseUnknown> {
public:
  virtual HRESULT CleanDependencies() = 0;
  virtual HRESULT Enable(VEXCommand*, VEXNotification*) = 0;
  virtual HRESULT Disable(VEXCommand*, VEXNotification*) = 0;
  virtual HRESULT SetShowMode(unsigned char) = 0; // 1 shown, 0 hidden
};
using VEXIKyInteractor_var = VEXVar<VEXIKyInteractor>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyInteractor : public VEXTIE<VEXIKyInteractor, Class> {
public:
  using VEXTIE<VEXIKyInteractor, Class>::VEXTIE;
  HRESULT CleanDependencies() override { return this->Self()->CleanDependencies(); }
  // Both pointers are passed on without a test, so a null one reaches the wrapped class as it is.
  HRESULT Enable(VEXCommand* from, VEXNotification* notification) override {
    return this->Self()->Enable(from, notification);
  }
  HRESULT Disable(VEXCommand* from, VEXNotification* notification) override {
    return this->Self()->Disable(from, notification);
  }
  HRESULT SetShowMode(unsigned char mode) override { return this->Self()->SetShowMode(mode); }
  // The new wrapper is given out as a plain VEXBaseUnknown, so whoever receives it need not know
  // the template type.
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKyInteractor(object); }
};
