#pragma once

#include "VEXISpecObject.h"

class VEXKyCombManager;

/// An analysis that measures how far curves are from other elements.
class VEXIKyDynDistance : public VEXClass<VEXIKyDynDistance, VEXBaseUnknown> {
public:
  virtual HRESULT RefreshDistance(const VEXISpecObject_var& input) = 0; // null: all inputs
  virtual HRESULT GetCombManager(VEXKyCombManager*&, int) = 0;          // what draws the distances; no reference added
  virtual VEXListValVEXISpecObject_var* GetSpecSourceElements() = 0;    // what is measured; null possible
  virtual HRESULT GetOptions(int&, int&, unsigned& flags, double& first, double&, int&, int&) = 0;
  virtual HRESULT SetOptions(unsigned flags, double first) = 0;
};
using VEXIKyDynDistance_var = VEXVar<VEXIKyDynDistance>;
