/*
 * Reads and switches a feature's activity; both queries answer with an int, not an HRESULT.
 */
#pragma once

#include "VEXClass.h"

/// The activity of a feature.
class VEXIMechanicalProperties : public VEXClass<VEXIMechanicalProperties, VEXBaseUnknown> {
public:
  virtual int IsInactive() = 0;
  virtual int GetDeactivationState() = 0;
  virtual void Activate() = 0;
  virtual void Inactivate() = 0;
};
using VEXIMechanicalProperties_var = VEXVar<VEXIMechanicalProperties>;
