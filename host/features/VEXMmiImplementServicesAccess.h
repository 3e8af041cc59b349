#pragma once

#include "VEXISpecObject.h"

/// Finds the set in which a feature stands.
class VEXMmiSetServices : public VEXClass<VEXMmiSetServices, VEXBaseUnknown> {
public:
  VEXISpecObject_var GetSet(const VEXISpecObject_var&) const; // null outside any
};

/// Finds the features that take another one up into themselves.
class VEXMmiAbsorptionServices : public VEXClass<VEXMmiAbsorptionServices, VEXBaseUnknown> {
public:
  /// The features of the set that have this one as their main input.
  HRESULT GetAbsorbing(const VEXISpecObject_var&, const VEXISpecObject_var& set, VEXListValVEXISpecObject_var&) const;
};

struct VEXMmiImplementServicesAccess { // with a reference for the caller
  static VEXMmiSetServices* CreateMmiSetServices() { return new VEXMmiSetServices; }
  static VEXMmiAbsorptionServices* CreateMmiAbsorptionServices() { return new VEXMmiAbsorptionServices; }
};
